import type {ReactNode} from 'react';
import {View} from 'react-native';
import Svg, {Circle, G, Path, Rect} from 'react-native-svg';

import {useTheme} from '@/theme/provider';

type Point = {x: number; y: number};
type Box = Point & {width: number; height: number};

/** The few colours of the drawings that no theme changes. */
export const PAINT = {deepBlue: '#28427B', brightBlue: '#1C58D9', sand: '#CCC4AE', slate: '#3F4350', white: '#fff'};

/** Holds a drawing. It only decorates, so a screen reader passes over it. */
export function Canvas({width, height, children}: {width: number; height: number; children: ReactNode}) {
  return (
    <View aria-hidden>
      <Svg width={width} height={height} viewBox={`0 0 ${width} ${height}`} fill='none'>
        <G strokeLinecap='round' strokeLinejoin='round'>
          {children}
        </G>
      </Svg>
    </View>
  );
}

/** The faint shape behind a drawing's subject: a disc when it is as wide as high. */
export function Glow(box: Box) {
  return <Rect {...box} rx={Math.min(box.width, box.height) / 2} fill={useTheme().buttonBg} opacity={0.14} />;
}

/** An outlined surface, like a sheet of paper or a screen. */
export function Card({radius = 6, outline = 2, ...box}: Box & {radius?: number; outline?: number}) {
  const {centerChannelBg, centerChannelColor} = useTheme();
  return <Rect {...box} rx={radius} fill={centerChannelBg} stroke={centerChannelColor} strokeWidth={outline} />;
}

const LINE_GAP = 8;

/** Thick lines that stand for text. */
export function Lines({x, y, lengths, color}: Point & {lengths: number[]; color?: string}) {
  const theme = useTheme();
  const path = lengths.map((length, row) => `M${x} ${y + row * LINE_GAP}h${length}`).join('');
  return (
    <Path d={path} stroke={color ?? theme.centerChannelColor} strokeOpacity={color ? 0.8 : 0.36} strokeWidth={2.5} />
  );
}

/** Somebody's picture, and two lines that they wrote. */
export function Message({x, y, length, color}: Point & {length: number; color: string}) {
  return (
    <>
      <Circle cx={x + 6} cy={y + 4} r={6} fill={color} />
      <Lines x={x + 18} y={y} lengths={[length, length * 0.6]} />
    </>
  );
}

export function Bubble({
  x,
  y,
  width,
  height,
  fill,
  ink,
  tail,
}: Box & {fill: string; ink: string; tail: 'left' | 'right'}) {
  const [tailX, side] = tail === 'left' ? [x + 10, 1] : [x + width - 10, -1];
  const rows = Math.floor((height - 20) / LINE_GAP) + 1;
  const lengths = [1, 0.7, 0.85, 0.5].slice(0, rows).map((share) => share * (width - 22));
  return (
    <>
      <Rect x={x} y={y} width={width} height={height} rx={8} fill={fill} />
      <Path d={`M${tailX} ${y + height - 1}v9l${11 * side} -9Z`} fill={fill} stroke={fill} strokeWidth={1.5} />
      <Lines x={x + 11} y={y + (height - (rows - 1) * LINE_GAP) / 2} lengths={lengths} color={ink} />
    </>
  );
}

/** A dotted line that starts at a dot and goes on by the steps of an SVG path. */
export function Connector({x, y, steps}: Point & {steps: string}) {
  const {centerChannelColor} = useTheme();
  return (
    <G opacity={0.4}>
      <Path d={`M${x} ${y}${steps}`} stroke={centerChannelColor} strokeWidth={1.5} strokeDasharray='0.5 4.5' />
      <Circle cx={x} cy={y} r={2.5} fill={centerChannelColor} />
    </G>
  );
}

export function CheckBadge({x, y}: Point) {
  const {onlineIndicator, centerChannelBg} = useTheme();
  return (
    <>
      <Circle cx={x} cy={y} r={13} fill={onlineIndicator} />
      <Path d={`M${x - 6} ${y}l4 4.5 8-8.5`} stroke={centerChannelBg} strokeWidth={2.5} />
    </>
  );
}

export function DesktopWindow(box: Box) {
  const {buttonBg} = useTheme();
  const {x, y, width} = box;
  return (
    <>
      <Card {...box} radius={9} outline={4} />
      <Path
        d={`M${x + 2} ${y + 20}v-11a7 7 0 0 1 7-7h${width - 18}a7 7 0 0 1 7 7v11Z`}
        fill={buttonBg}
        opacity={0.16}
      />
      {[13, 22, 31].map((offset) => (
        <Circle key={offset} cx={x + offset} cy={y + 11} r={2.5} fill={buttonBg} />
      ))}
    </>
  );
}

export function Phone(box: Box) {
  const {centerChannelColor} = useTheme();
  const middle = box.x + box.width / 2;
  return (
    <>
      <Card {...box} radius={13} outline={4} />
      <Path d={`M${middle - 7} ${box.y + 9}h14`} stroke={centerChannelColor} strokeWidth={3} />
    </>
  );
}
