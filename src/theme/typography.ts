import {device} from '@/platform/device';

const SIZES = {
  1200: {fontSize: 66, lineHeight: 48, letterSpacing: -0.02},
  1000: {fontSize: 40, lineHeight: 48, letterSpacing: -0.02},
  900: {fontSize: 36, lineHeight: 44, letterSpacing: -0.02},
  800: {fontSize: 32, lineHeight: 40, letterSpacing: -0.01},
  700: {fontSize: 28, lineHeight: 36},
  600: {fontSize: 25, lineHeight: 30},
  500: {fontSize: 22, lineHeight: 28},
  400: {fontSize: 20, lineHeight: 28},
  300: {fontSize: 18, lineHeight: 24},
  200: {fontSize: 16, lineHeight: 24},
  100: {fontSize: 14, lineHeight: 20},
  75: {fontSize: 12, lineHeight: 16},
  50: {fontSize: 11, lineHeight: 16},
  25: {fontSize: 10, lineHeight: 16},
};

const WEIGHTS = {SemiBold: '600', Regular: '400', Light: '300'} as const;

/** A phone's toolkit enlarges texts by itself. */
const STYLED_SCALE = process.env.EXPO_OS === 'web' ? device.textScale : 1;

type FontKind = 'Body' | 'Heading';
type FontSize = keyof typeof SIZES;
type FontWeight = keyof typeof WEIGHTS;

/** `maxScale` limits how much larger the text gets for a user who wants larger letters. */
export function typography(
  kind: FontKind = 'Body',
  size: FontSize = 100,
  weight: FontWeight = kind === 'Heading' ? 'SemiBold' : 'Regular',
  maxScale = Infinity,
) {
  const family = kind === 'Heading' && size > 100 ? 'Metropolis' : 'OpenSans';
  return {
    // Each weight is a font file of its own, registered under its own name.
    fontFamily: withStandIn(weight === 'Regular' ? family : `${family}-${weight}`),
    ...SIZES[size],
    ...textSize(SIZES[size].fontSize, SIZES[size].lineHeight, maxScale),
    fontWeight: WEIGHTS[weight],
  };
}

/** For a size outside the scale: as large as the user wants texts to be. */
export function textSize(fontSize: number, lineHeight: number, maxScale = Infinity) {
  const scale = Math.min(STYLED_SCALE, maxScale);
  return {fontSize: fontSize * scale, lineHeight: lineHeight * scale};
}

/** Browsers draw letters that a font lacks, Persian ones for example, with serifs unless told otherwise. */
export function withStandIn(family: string): string {
  return process.env.EXPO_OS === 'web' ? `${family}, sans-serif` : family;
}
