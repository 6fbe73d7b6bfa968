import {Circle, G, Path, Rect} from 'react-native-svg';

import {useTheme} from '@/theme/provider';

import {Bubble, Canvas, Card, Connector, DesktopWindow, Glow, Lines, Message, PAINT, Phone} from './parts';

const CANVAS = {width: 300, height: 180};
const VOICE_LEVELS = [4, 10, 20, 32, 16, 26, 40, 22, 12, 28, 16, 6];

// Each is drawn around the point 0, 0.
const RECEIVER = 'M-9-10h5l2 6-3 2.5a14 14 0 0 0 6.5 6.5l2.5-3 6 2v5a2 2 0 0 1-2 2 19 19 0 0 1-19-19 2 2 0 0 1 2-2Z';
const TOOLS = [
  {x: 54, y: 44, symbol: 'M-4-6l-6 6 6 6M4-6l6 6-6 6'},
  {x: 246, y: 44, symbol: 'M-8 8v-6M0 8v-16M8 8v-11'},
  {x: 54, y: 136, symbol: 'M-8 0l5 6 11-12'},
  {x: 246, y: 136, symbol: 'M2-10l-9 12h6l-1 8 9-12h-6Z'},
];

export function ChatSvg() {
  const {buttonBg, buttonColor} = useTheme();
  return (
    <Canvas {...CANVAS}>
      <Glow x={62} y={2} width={176} height={176} />
      <Connector x={34} y={96} steps='v28a8 8 0 0 0 8 8h60' />
      <Connector x={268} y={74} steps='v30a8 8 0 0 1-8 8h-10' />
      <Bubble x={46} y={22} width={116} height={60} tail='left' fill={PAINT.deepBlue} ink={PAINT.white} />
      <Card x={108} y={72} width={140} height={80} radius={10} outline={3} />
      <Message x={122} y={92} length={92} color={buttonBg} />
      <Message x={122} y={122} length={70} color={PAINT.sand} />
      <Rect x={184} y={30} width={56} height={26} rx={13} fill={buttonBg} />
      {[200, 212, 224].map((x) => (
        <Circle key={x} cx={x} cy={43} r={3.5} fill={buttonColor} />
      ))}
    </Canvas>
  );
}

export function TeamCommunicationSvg() {
  const {buttonBg} = useTheme();
  return (
    <Canvas {...CANVAS}>
      <Glow x={0} y={36} width={300} height={112} />
      <Connector x={280} y={22} steps='h-56' />
      <DesktopWindow x={42} y={10} width={184} height={124} />
      <Message x={58} y={44} length={100} color={buttonBg} />
      <Rect x={112} y={70} width={76} height={48} rx={5} fill={buttonBg} opacity={0.16} />
      <Path d='M120 110l18-22 13 15 8-8 19 15Z' fill={buttonBg} stroke={buttonBg} strokeWidth={2} />
      <Circle cx={172} cy={83} r={5} fill={PAINT.sand} />
      <Lines x={58} y={74} lengths={[42, 32]} />
      <Phone x={204} y={52} width={68} height={122} />
      <Message x={213} y={80} length={30} color={buttonBg} />
      <Message x={213} y={106} length={24} color={PAINT.sand} />
      <Message x={213} y={132} length={30} color={PAINT.brightBlue} />
      <Bubble x={12} y={106} width={88} height={44} tail='right' fill={PAINT.deepBlue} ink={PAINT.white} />
    </Canvas>
  );
}

export function CallsSvg() {
  const {buttonBg, centerChannelBg, centerChannelColor, onlineIndicator} = useTheme();
  const voice = VOICE_LEVELS.map((level, step) => `M${58 + step * 10} ${72 - level / 2}v${level}`).join('');
  return (
    <Canvas {...CANVAS}>
      <Glow x={0} y={36} width={300} height={112} />
      <Connector x={64} y={166} steps='h124' />
      <DesktopWindow x={26} y={20} width={184} height={122} />
      <Path d={voice} stroke={buttonBg} strokeWidth={4} />
      <Circle cx={86} cy={116} r={7} fill={centerChannelColor} opacity={0.24} />
      <Circle cx={140} cy={116} r={7} fill={centerChannelColor} opacity={0.24} />
      <Circle cx={113} cy={116} r={13} fill={onlineIndicator} />
      <Path d={RECEIVER} transform='translate(113 116) scale(0.6)' fill={centerChannelBg} />
      <Phone x={190} y={6} width={88} height={168} />
      <Lines x={214} y={42} lengths={[40, 40]} />
      <Circle cx={234} cy={108} r={34} fill={onlineIndicator} opacity={0.16} />
      <Circle cx={234} cy={108} r={25} fill={onlineIndicator} />
      <Path d={RECEIVER} transform='translate(234 108) scale(1.1)' fill={centerChannelBg} />
    </Canvas>
  );
}

export function IntegrationsSvg() {
  const {buttonBg} = useTheme();
  return (
    <Canvas {...CANVAS}>
      <Glow x={62} y={2} width={176} height={176} />
      <Connector x={134} y={60} steps='v-8a8 8 0 0 0-8-8h-48' />
      <Connector x={166} y={60} steps='v-8a8 8 0 0 1 8-8h48' />
      <Connector x={134} y={122} steps='v6a8 8 0 0 1-8 8h-48' />
      <Connector x={166} y={122} steps='v6a8 8 0 0 0 8 8h48' />
      <Bubble x={106} y={66} width={88} height={48} tail='left' fill={PAINT.deepBlue} ink={PAINT.white} />
      {TOOLS.map(({x, y, symbol}) => (
        <G key={symbol} transform={`translate(${x} ${y})`}>
          <Card x={-25} y={-25} width={50} height={50} radius={13} outline={3} />
          <Path d={symbol} stroke={buttonBg} strokeWidth={3.5} />
        </G>
      ))}
    </Canvas>
  );
}
