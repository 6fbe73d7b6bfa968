import {Circle, Ellipse, Path, Rect} from 'react-native-svg';

import {useTheme} from '@/theme/provider';

import {Canvas, Card, Glow, Message, PAINT} from './parts';

const BUBBLE = '#FFBC1F';

/** A phone that shows a message, and signs of praise around it. */
export function ReviewAppIllustration() {
  const {centerChannelBg, centerChannelColor} = useTheme();
  return (
    <Canvas width={135} height={150}>
      <Glow x={8} y={14} width={120} height={120} />
      <Card x={42} y={8} width={56} height={118} radius={10} />
      <Path d='M62 16h16' stroke={centerChannelColor} strokeWidth={3} />
      <Message x={50} y={40} length={26} color={PAINT.brightBlue} />
      <Card x={50} y={94} width={70} height={26} />
      <Path d='M58 103h42M58 111h26' stroke={centerChannelColor} strokeOpacity={0.36} strokeWidth={2.5} />
      <Rect x={8} y={26} width={30} height={30} rx={6} fill={PAINT.brightBlue} />
      <Path d='m23 33 2.6 5.2 5.8.8-4.2 4.1 1 5.7-5.2-2.7-5.2 2.7 1-5.7-4.2-4.1 5.8-.8Z' fill={PAINT.white} />
      <Rect x={98} y={48} width={30} height={30} rx={6} fill={PAINT.brightBlue} />
      <Path
        d='M107 68v-8h3v8ZM112 68v-8l3-6c3 0 3 3 2 5h4.500c1.500 0 2 1.500 1.500 3l-1.500 4.500c-.5 1-1 1.500-2 1.500Z'
        fill={PAINT.white}
      />
      <Circle cx={24} cy={86} r={15} fill={BUBBLE} />
      <Path d='M17 88c2 6 12 6 14 0' stroke={centerChannelBg} strokeWidth={2.5} />
      <Circle cx={19.5} cy={82} r={1.8} fill={centerChannelBg} />
      <Circle cx={28.5} cy={82} r={1.8} fill={centerChannelBg} />
    </Canvas>
  );
}

/** A speech bubble in which something is about to be said. */
export function ShareFeedbackIllustration() {
  const {centerChannelBg, centerChannelColor} = useTheme();
  return (
    <Canvas width={172} height={172}>
      <Ellipse cx={86} cy={154} rx={46} ry={6} fill={centerChannelColor} opacity={0.08} />
      <Path
        d='M38 34h96a14 14 0 0 1 14 14v52a14 14 0 0 1-14 14H84l-24 24v-24H38a14 14 0 0 1-14-14V48a14 14 0 0 1 14-14Z'
        fill={BUBBLE}
      />
      {[62, 86, 110].map((x) => (
        <Circle key={x} cx={x} cy={74} r={7} fill={centerChannelBg} />
      ))}
    </Canvas>
  );
}
