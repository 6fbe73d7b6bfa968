import {Circle, Path, Rect} from 'react-native-svg';

import {useTheme} from '@/theme/provider';

import {Bubble, Canvas, Card, CheckBadge, Connector, Glow, Lines, PAINT} from './parts';

const SHIELD = 'M102 30c14 10 30 14 46 15v42c0 29-19 50-46 63-27-13-46-34-46-63v-42c16-1 32-5 46-15Z';

/** An open envelope with a letter that has been sent. */
export function Inbox() {
  const {buttonBg, centerChannelBg, centerChannelColor} = useTheme();
  const outlined = {stroke: centerChannelColor, strokeWidth: 2, fill: centerChannelBg};
  return (
    <Canvas width={205} height={179}>
      <Glow x={20} y={7} width={165} height={165} />
      <Connector x={8} y={104} steps='v22a8 8 0 0 0 8 8h30' />
      <Connector x={196} y={58} steps='v-22a8 8 0 0 0-8-8h-40' />
      <Path d='M48 88l54-42 54 42v20h-108Z' {...outlined} />
      <Card x={64} y={40} width={76} height={90} />
      <CheckBadge x={102} y={64} />
      <Lines x={80} y={88} lengths={[44, 44]} />
      <Path d='M48 88l54 34 54-34v58a6 6 0 0 1-6 6h-96a6 6 0 0 1-6-6Z' {...outlined} />
      <Path d='M49 150l53-28 53 28Z' fill={buttonBg} opacity={0.16} />
      <Path d='M50 150l52-28 52 28' stroke={centerChannelColor} strokeWidth={2} />
      <Bubble x={4} y={32} width={54} height={30} tail='right' fill={PAINT.sand} ink={PAINT.slate} />
      <Bubble x={146} y={104} width={56} height={36} tail='left' fill={PAINT.deepBlue} ink={PAINT.white} />
    </Canvas>
  );
}

/** A shield with a padlock, above the six digits of a code. */
export function Shield() {
  const {buttonBg, centerChannelBg, centerChannelColor} = useTheme();
  return (
    <Canvas width={204} height={178}>
      <Glow x={20} y={7} width={164} height={164} />
      <Connector x={8} y={62} steps='v30a8 8 0 0 0 8 8h40' />
      <Connector x={196} y={108} steps='v-34a8 8 0 0 0-8-8h-40' />
      <Path d={SHIELD} fill={centerChannelBg} stroke={centerChannelColor} strokeWidth={3} />
      <Path d='M102 30c14 10 30 14 46 15v42c0 29-19 50-46 63Z' fill={centerChannelColor} opacity={0.06} />
      <Path d='M91 78v-8a11 11 0 0 1 22 0v8' stroke={centerChannelColor} strokeWidth={4} />
      <Rect x={83} y={77} width={38} height={31} rx={6} fill={PAINT.brightBlue} />
      <Circle cx={102} cy={89} r={4} fill={PAINT.white} />
      <Path d='M102 90v8' stroke={PAINT.white} strokeWidth={3} />
      <Card x={54} y={126} width={96} height={28} radius={14} />
      {[0, 1, 2, 3, 4, 5].map((digit) => (
        <Circle key={digit} cx={71 + digit * 12.4} cy={140} r={3.5} fill={buttonBg} opacity={digit < 4 ? 1 : 0.28} />
      ))}
    </Canvas>
  );
}
