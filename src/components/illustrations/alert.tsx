import Svg, {Circle, Path} from 'react-native-svg';

const AMBER = '#FFBC1F';
const INK = '#2D3039';

/** A warning sign, in the same colours in every theme. */
export function AlertSvgComponent() {
  return (
    <Svg width={55} height={55} viewBox='0 0 55 55' aria-hidden>
      <WarningSign />
    </Svg>
  );
}

/** The sign's shapes, for other drawings too. */
export function WarningSign() {
  return (
    <>
      <Path d='M27.5 7 51 47H4Z' fill={AMBER} stroke={AMBER} strokeWidth={6} strokeLinejoin='round' />
      <Path d='M25.5 19h4l-1 14h-2Z' fill={INK} stroke={INK} strokeWidth={2} strokeLinejoin='round' />
      <Circle cx={27.5} cy={41} r={3} fill={INK} />
    </>
  );
}
