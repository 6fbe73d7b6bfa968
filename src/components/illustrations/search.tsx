import {Circle, Path} from 'react-native-svg';

import {useTheme} from '@/theme/provider';

import {Canvas, Card, Glow, Lines} from './parts';

/** A magnifying glass over a page. */
export function SearchIllustration() {
  return (
    <Canvas width={123} height={110}>
      <Glow x={6} y={0} width={110} height={110} />
      <Card x={22} y={18} width={60} height={72} />
      <Lines x={33} y={33} lengths={[38, 26, 32, 18, 24, 30]} />
      <EmptyGlass x={80} y={64} />
    </Canvas>
  );
}

/** A magnifying glass over a folder. */
export function SearchFilesIllustration() {
  const {centerChannelBg, centerChannelColor} = useTheme();
  return (
    <Canvas width={132} height={108}>
      <Glow x={12} y={0} width={108} height={108} />
      <Path
        d='M22 40V28a5 5 0 0 1 5-5h19l7 8h35a5 5 0 0 1 5 5v4'
        fill={centerChannelBg}
        stroke={centerChannelColor}
        strokeWidth={2}
      />
      <Card x={18} y={39} width={79} height={46} />
      <EmptyGlass x={89} y={64} />
    </Canvas>
  );
}

function EmptyGlass({x, y}: {x: number; y: number}) {
  const {buttonBg, centerChannelBg} = useTheme();
  return (
    <>
      <Circle cx={x} cy={y} r={21} fill={centerChannelBg} stroke={buttonBg} strokeWidth={4} />
      <Path d={`M${x + 16} ${y + 16}l16 16`} stroke={buttonBg} strokeWidth={7} />
      <Path d={`M${x - 6} ${y - 6}l12 12m0-12l-12 12`} stroke={buttonBg} strokeWidth={3} />
    </>
  );
}
