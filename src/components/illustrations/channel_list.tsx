import {Path, Rect} from 'react-native-svg';

import {changeOpacity} from '@/theme/colors';
import {useTheme} from '@/theme/provider';

import {Bubble, Canvas, CheckBadge, Lines} from './parts';

export function EmptyUnreadsIllustration() {
  const {sidebarText, sidebarBg, sidebarTextActiveBorder} = useTheme();
  return (
    <Canvas width={125} height={97}>
      <Bubble x={2} y={4} width={76} height={40} fill={sidebarTextActiveBorder} ink={sidebarBg} tail='left' />
      <Bubble x={42} y={38} width={76} height={46} fill={sidebarText} ink={sidebarBg} tail='right' />
      <CheckBadge x={110} y={36} />
    </Canvas>
  );
}

export function LoadingErrorIllustration() {
  const {sidebarText, sidebarBg, awayIndicator} = useTheme();
  const box = {
    width: 44,
    height: 28,
    rx: 5,
    fill: changeOpacity(sidebarText, 0.16),
    stroke: sidebarText,
    strokeWidth: 1.5,
  };
  return (
    <Canvas width={122} height={94}>
      <Path d='M61 30v8M44 52H24v12M78 52h20v12' stroke={sidebarText} strokeWidth={1.5} strokeDasharray='0.5 4.5' />
      <Rect {...box} x={39} y={2} />
      <Rect {...box} x={2} y={64} />
      <Rect {...box} x={76} y={64} />
      <Lines x={48} y={12} lengths={[26, 16]} color={sidebarText} />
      <Lines x={11} y={74} lengths={[26, 16]} color={sidebarText} />
      <Lines x={85} y={74} lengths={[26, 16]} color={sidebarText} />
      <Path d='M61 40l12 21H49Z' fill={awayIndicator} stroke={awayIndicator} strokeWidth={4} />
      <Path d='M61 46v6m0 5.5v.1' stroke={sidebarBg} strokeWidth={2.5} />
    </Canvas>
  );
}
