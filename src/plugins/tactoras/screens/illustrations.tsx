/*
 * Draws the pictures for an empty list of runs and for a run that cannot be reached. Both place
 * the same `Checklist` over a glow and connectors, so a change to it shows in both.
 */
import {Circle, G, Path, Rect} from 'react-native-svg';

import {WarningSign} from '@/components/illustrations/alert';
import {Canvas, Card, CheckBadge, Connector, Glow, Lines} from '@/components/illustrations/parts';
import {useTheme} from '@/theme/provider';

/** A checklist with two things done. */
export function NoRunsIllustration() {
  return (
    <Canvas width={196} height={121}>
      <Glow x={38} y={0} width={120} height={120} />
      <Connector x={12} y={40} steps='h22v20h16' />
      <Connector x={184} y={84} steps='h-20v-18h-14' />
      <Checklist />
    </Canvas>
  );
}

/** The same checklist out of reach. */
export function UnreachableRunIllustration() {
  // SVG paints in document order, so the sign must come after the checklist to lie over the card's
  // upper right corner.
  return (
    <Canvas width={196} height={122}>
      <Glow x={38} y={0} width={120} height={120} />
      <Connector x={12} y={40} steps='h22v20h16' />
      <Checklist />
      <G transform='translate(126 6) scale(0.8)'>
        <WarningSign />
      </G>
    </Canvas>
  );
}

function Checklist() {
  const {buttonBg, centerChannelColor} = useTheme();
  // The progress bar is a pale track from y 91 to 95. The line over it is centred at y 93 with a
  // width of 4, so it covers exactly that height.
  return (
    <>
      <Card x={54} y={18} width={88} height={84} />
      <CheckBadge x={74} y={40} />
      <Lines x={94} y={36} lengths={[36, 24]} />
      <Circle cx={74} cy={70} r={12} stroke={centerChannelColor} strokeOpacity={0.36} strokeWidth={2} />
      <Lines x={94} y={66} lengths={[30, 36]} />
      <Rect x={62} y={91} width={72} height={4} rx={2} fill={buttonBg} opacity={0.16} />
      <Path d='M64 93h32' stroke={buttonBg} strokeWidth={4} />
    </>
  );
}
