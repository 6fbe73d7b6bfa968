import {Circle, G, Path, Rect} from 'react-native-svg';

import {Canvas} from './parts';

/** Three people, and the empty place of a fourth. It is drawn in the text colour of its ground. */
export function NoTeamsIllustration({color}: {color: string}) {
  return (
    <Canvas width={120} height={120}>
      <Circle cx={60} cy={60} r={60} fill={color} opacity={0.08} />
      <Member x={29} y={29} color={color} />
      <Member x={63} y={29} color={color} />
      <Member x={29} y={63} color={color} />
      <Rect x={64} y={64} width={26} height={26} rx={6} stroke={color} strokeWidth={2} strokeDasharray='3 5' />
    </Canvas>
  );
}

function Member({x, y, color}: {x: number; y: number; color: string}) {
  return (
    <G fill={color}>
      <Rect x={x} y={y} width={28} height={28} rx={7} opacity={0.16} />
      <Circle cx={x + 14} cy={y + 10} r={4} opacity={0.72} />
      <Path d={`M${x + 7} ${y + 22}a7 6 0 0 1 14 0Z`} opacity={0.72} />
    </G>
  );
}
