import {Circle, Path} from 'react-native-svg';

import {useTheme} from '@/theme/provider';

import {Canvas} from './parts';

/** A finger that rests in the middle of widening rings. */
export function LongPressIllustration() {
  const {centerChannelColor} = useTheme();
  return (
    <Canvas width={69} height={79}>
      <Circle cx={31} cy={22} r={8.5} fill={centerChannelColor} opacity={0.24} />
      <Circle cx={31} cy={22} r={14} stroke={centerChannelColor} strokeWidth={2} opacity={0.16} />
      <Circle cx={31} cy={22} r={21} stroke={centerChannelColor} strokeWidth={2} opacity={0.08} />
      <Path
        d='M27 23a4 4 0 0 1 8 0v17a3.3 3.3 0 0 1 6.5 1.5a3.2 3.2 0 0 1 6.3 2a3.1 3.1 0 0 1 6.2 1.5v12c0 6-4 9-4 14H29c-2-6-8-11-14-19a3.8 3.8 0 0 1 6-4.5l6 5.5Z'
        fill='#FFBC1F'
      />
      <Path d='M35 41v6m6.5-5v6m6.3-4v5' stroke='#CC8F00' strokeWidth={1.2} />
      <Path d='M31 23v2.5' stroke='#FFD470' strokeWidth={4} />
      <Path d='M29.5 70h20' stroke='#F5AB00' strokeWidth={3} />
    </Canvas>
  );
}
