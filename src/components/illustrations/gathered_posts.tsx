import {Circle, Ellipse, G, Path, Rect} from 'react-native-svg';

import {useTheme} from '@/theme/provider';

import {Canvas, Card, Glow, Lines, Message} from './parts';

export function MentionIcon() {
  return <MarkedMessage mark='M84 18a4 4 0 1 1-8 0a4 4 0 1 1 8 0v1.5a2.5 2.5 0 0 0 5 0V18a9 9 0 1 0-4.5 7.8' />;
}

export function SavedPostsIcon() {
  return <MarkedMessage mark='M74 12a2 2 0 0 1 2-2h8a2 2 0 0 1 2 2v14l-6-4-6 4Z' />;
}

/** A push-pin. */
export function PinIllustration() {
  const {centerChannelColor} = useTheme();
  return (
    <Canvas width={140} height={141}>
      <Glow x={5} y={5} width={130} height={130} />
      <Ellipse cx={62} cy={113} rx={27} ry={4} fill={centerChannelColor} opacity={0.12} />
      <G transform='rotate(35 70 70)'>
        <Path d='M70 84v35' stroke={centerChannelColor} strokeOpacity={0.64} strokeWidth={4} />
        <Path d='M58 34h24l3 34H55Z' fill='#F5AB00' />
        <Path d='M44 85c0-12 10-21 26-21s26 9 26 21Z' fill='#FFBC1F' />
        <Rect x={50} y={23} width={40} height={13} rx={6} fill='#FFBC1F' />
        <Path d='M63 42l-1.5 16M53 78q3-6 9-7.5' stroke='#FFD470' strokeWidth={3} />
      </G>
    </Canvas>
  );
}

/** `mark` is the path drawn in the disc at the card's corner. */
function MarkedMessage({mark}: {mark: string}) {
  const {buttonBg, buttonColor} = useTheme();
  return (
    <Canvas width={97} height={87}>
      <Rect x={24} y={34} width={68} height={52} rx={6} fill={buttonBg} opacity={0.16} />
      <Lines x={2} y={38} lengths={[6, 3, 6]} />
      <Card x={15} y={20} width={68} height={55} />
      <Message x={24} y={37} length={24} color={buttonBg} />
      <Lines x={25} y={57} lengths={[46, 32]} />
      <Circle cx={80} cy={18} r={16.5} fill='#32539A' />
      <Path d={mark} stroke={buttonColor} strokeWidth={1.8} />
    </Canvas>
  );
}
