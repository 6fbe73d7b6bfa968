import {Circle, Ellipse, G, Path} from 'react-native-svg';

import {useTheme} from '@/theme/provider';

import {WarningSign} from './alert';
import {Canvas} from './parts';

export function MessageNotFoundIllustration() {
  const {buttonBg, centerChannelBg, centerChannelColor} = useTheme();
  return (
    <Canvas width={180} height={157}>
      <Ellipse cx={86} cy={148} rx={58} ry={5} fill={centerChannelColor} opacity={0.06} />
      <Path d='M34 30h104q14 0 14 14v54q0 14-14 14H68l-24 22v-22H34q-14 0-14-14V44q0-14 14-14' fill={buttonBg} />
      <Path d='M152 66v32q0 14-14 14H84q58-6 68-46' fill={centerChannelColor} opacity={0.16} />
      <Path d='M29 60V48q0-9 9-9h18' stroke={centerChannelBg} strokeWidth={3} opacity={0.16} />
      {[58, 86, 114].map((x) => (
        <Circle key={x} cx={x} cy={72} r={8} fill={centerChannelBg} />
      ))}
      <G transform='translate(120 2)'>
        <WarningSign />
      </G>
    </Canvas>
  );
}
