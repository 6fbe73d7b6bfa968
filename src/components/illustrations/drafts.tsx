import {Circle, Path} from 'react-native-svg';

import {useTheme} from '@/theme/provider';

import {Bubble, Canvas, Glow} from './parts';

/** A message, and a pencil that is still writing it. */
export function DraftIllustration() {
  const {awayIndicator, centerChannelColor} = useTheme();
  return (
    <Canvas width={142} height={120}>
      <UnsentMessage />
      <Path d='M92 90l4-15 29-29 11 11-29 29Z' fill={awayIndicator} stroke={centerChannelColor} strokeWidth={2} />
      <Path d='M96 75l11 11m12-34l11 11' stroke={centerChannelColor} strokeWidth={2} />
    </Canvas>
  );
}

/** A message that waits for a clock. */
export function ScheduledIllustration() {
  const {centerChannelBg, centerChannelColor} = useTheme();
  return (
    <Canvas width={142} height={120}>
      <UnsentMessage />
      <Circle cx={106} cy={78} r={21} fill={centerChannelBg} stroke={centerChannelColor} strokeWidth={3} />
      <Path d='M106 66v13l9 5' stroke={centerChannelColor} strokeWidth={3} />
    </Canvas>
  );
}

function UnsentMessage() {
  const {buttonBg, buttonColor} = useTheme();
  return (
    <>
      <Glow x={11} y={0} width={120} height={120} />
      <Bubble x={20} y={30} width={86} height={48} fill={buttonBg} ink={buttonColor} tail='left' />
    </>
  );
}
