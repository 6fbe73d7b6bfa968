import {Circle, Path} from 'react-native-svg';

import {useTheme} from '@/theme/provider';

import {Canvas, Card, Glow, Lines} from './parts';

/** A magnifying glass over a page. */
export function SearchIllustration() {
  const {buttonBg, centerChannelBg} = useTheme();
  return (
    <Canvas width={123} height={110}>
      <Glow x={6} y={0} width={110} height={110} />
      <Card x={22} y={18} width={60} height={72} />
      <Lines x={33} y={33} lengths={[38, 26, 32, 18, 24, 30]} />
      <Circle cx={80} cy={64} r={21} fill={centerChannelBg} stroke={buttonBg} strokeWidth={4} />
      <Path d='M96 80l16 16' stroke={buttonBg} strokeWidth={7} />
      <Path d='M74 58l12 12m0-12l-12 12' stroke={buttonBg} strokeWidth={3} />
    </Canvas>
  );
}
