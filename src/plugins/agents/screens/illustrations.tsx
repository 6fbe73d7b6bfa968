import {Path} from 'react-native-svg';

import {Bubble, Canvas, Card, Glow, Message} from '@/components/illustrations/parts';
import {useTheme} from '@/theme/provider';

/** A question, and an answer that sparkles. */
export function AgentsIllustration() {
  const {buttonBg, buttonColor} = useTheme();
  return (
    <Canvas width={140} height={110}>
      <Glow x={17} y={2} width={106} height={106} />
      <Card x={6} y={16} width={80} height={38} />
      <Message x={16} y={31} length={40} color={buttonBg} />
      <Bubble x={52} y={52} width={80} height={38} fill={buttonBg} ink={buttonColor} tail='right' />
      <Spark x={112} y={26} size={14} />
      <Spark x={130} y={42} size={7} />
    </Canvas>
  );
}

function Spark({x, y, size}: {x: number; y: number; size: number}) {
  const bend = size / 4;
  const corner = (dx: number, dy: number, toX: number, toY: number) => `Q${x + dx} ${y + dy} ${toX} ${toY}`;
  const outline = [
    `M${x} ${y - size}`,
    corner(bend, -bend, x + size, y),
    corner(bend, bend, x, y + size),
    corner(-bend, bend, x - size, y),
    corner(-bend, -bend, x, y - size),
  ];
  return <Path d={`${outline.join('')}Z`} fill={useTheme().buttonBg} />;
}
