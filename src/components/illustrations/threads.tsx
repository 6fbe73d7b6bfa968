import {Circle, Path} from 'react-native-svg';

import {useTheme} from '@/theme/provider';

import {Bubble, Canvas, Card, Glow, Message} from './parts';

/** A message, and the reply that lies over it. */
export function ThreadsIllustration() {
  const {buttonBg, buttonColor} = useTheme();
  return (
    <Canvas width={125} height={97}>
      <Glow x={14} y={0} width={97} height={97} />
      <Bubble x={48} y={12} width={74} height={36} fill={buttonBg} ink={buttonColor} tail='right' />
      <Card x={4} y={40} width={84} height={40} />
      <Message x={14} y={56} length={44} color={buttonBg} />
    </Canvas>
  );
}

/** A magnifying glass before a speech bubble. */
export function SearchHint() {
  const {buttonBg, centerChannelBg} = useTheme();
  return (
    <Canvas width={72} height={48}>
      <Path
        d='M8 2h38a8 8 0 0 1 8 8v16a8 8 0 0 1-8 8H20l-10 9v-9H8a8 8 0 0 1-8-8V10a8 8 0 0 1 8-8Z'
        fill={buttonBg}
        opacity={0.16}
      />
      {[13, 22, 31].map((x) => (
        <Circle key={x} cx={x} cy={18} r={2.5} fill={buttonBg} />
      ))}
      <Circle cx={51} cy={27} r={11} fill={centerChannelBg} stroke={buttonBg} strokeWidth={3} />
      <Path d='M60 36l8 8' stroke={buttonBg} strokeWidth={4.5} />
    </Canvas>
  );
}
