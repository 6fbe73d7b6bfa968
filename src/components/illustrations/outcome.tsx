import Svg, {Path} from 'react-native-svg';

/** The same in every theme. */
export const SUCCESS_COLOR = '#3DB887';
export const FAILURE_COLOR = '#D24B4E';

const STROKE = {fill: 'none', strokeWidth: 7, strokeLinecap: 'round', strokeLinejoin: 'round'} as const;

export function SuccessSvgComponent() {
  return (
    <Svg width={46} height={47} viewBox='0 0 46 47' aria-hidden>
      <Path d='m4 26 13 13L42 9' stroke={SUCCESS_COLOR} {...STROKE} />
    </Svg>
  );
}

export function ErrorSvgComponent() {
  return (
    <Svg width={46} height={45} viewBox='0 0 46 45' aria-hidden>
      <Path d='m7 6.5 32 32m0-32-32 32' stroke={FAILURE_COLOR} {...STROKE} />
    </Svg>
  );
}
