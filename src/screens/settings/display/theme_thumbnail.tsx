import Svg, {Circle, G, Rect} from 'react-native-svg';

import type {Theme} from '@/constants/themes';
import {changeOpacity} from '@/theme/colors';

const MESSAGE_TOPS = [8, 22, 36, 59, 73, 87];
const CHANNEL_TOPS = [8, 22, 50, 64, 78, 92, 106, 120];
const CHANNEL_ICON_CENTERS = [11, 25, 53, 67, 95, 109];

/** The app in small, in the colours of that theme. It fills its parent. */
export function ThemeThumbnail({theme}: {theme: Theme}) {
  return (
    <Svg width='100%' height='100%' viewBox='0 0 180 134' preserveAspectRatio='none' aria-hidden>
      <Rect width={180} height={134} fill={theme.centerChannelBg} />
      <Rect x={80} y={50} width={100} height={1} fill={theme.newMessageSeparator} />
      <Rect x={112} y={101} width={36} height={6} rx={3} fill={theme.buttonBg} />
      <G fill={changeOpacity(theme.centerChannelColor, 0.16)}>
        <Rect x={88} y={115} width={84} height={10} rx={5} />
        {MESSAGE_TOPS.map((y) => (
          <Rect key={y} x={88} y={y} width={84} height={6} rx={3} />
        ))}
      </G>
      <Rect x={89} y={116} width={82} height={8} rx={4} fill={theme.centerChannelBg} />

      <Rect width={80} height={134} fill={theme.sidebarBg} />
      <G fill={changeOpacity(theme.sidebarText, 0.48)}>
        {CHANNEL_ICON_CENTERS.map((y) => (
          <Circle key={y} cx={11} cy={y} r={3} />
        ))}
        {CHANNEL_TOPS.map((y) => (
          <Rect key={y} x={18} y={y} width={44} height={6} rx={3} />
        ))}
      </G>
      <Circle cx={11} cy={39} r={3} fill={theme.onlineIndicator} />
      <Circle cx={11} cy={81} r={3} fill={theme.awayIndicator} />
      <Circle cx={11} cy={123} r={3} fill={theme.dndIndicator} />
      <G fill={theme.sidebarUnreadText}>
        <Rect x={18} y={36} width={44} height={6} rx={3} />
        <Circle cx={70} cy={39} r={3} />
      </G>
    </Svg>
  );
}
