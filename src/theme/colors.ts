import type {Theme} from '@/constants/themes';

type ColorComponents = {red: number; green: number; blue: number; alpha: number};

const FUNCTIONAL_FORM = /^rgba?\((\d+),(\d+),(\d+)(?:,([\d.]+))?\)$/;

export function changeOpacity(color: string, opacity: number): string {
  const components = getComponents(color);
  return toRgba({...components, alpha: components.alpha * opacity});
}

/** The palest that texts and icons may be on the centre's ground, and stay readable in all themes. */
export function dimmedColor(theme: Pick<Theme, 'centerChannelColor'>): string {
  return changeOpacity(theme.centerChannelColor, 0.75);
}

/** Ratio 0 gives the background, 1 the foreground. */
export function blendColors(background: string, foreground: string, ratio: number, {asHex = false} = {}): string {
  const from = getComponents(background);
  const to = getComponents(foreground);
  const blend = (part: keyof ColorComponents) => (1 - ratio) * from[part] + ratio * to[part];
  const blended = {
    red: Math.floor(blend('red')),
    green: Math.floor(blend('green')),
    blue: Math.floor(blend('blue')),
    alpha: blend('alpha'),
  };
  return asHex ? toHex(blended) : toRgba(blended);
}

export function getKeyboardAppearanceFromTheme(theme: Theme): 'light' | 'dark' {
  return isLight(theme.centerChannelBg) ? 'light' : 'dark';
}

/** By perceived brightness, in which green weighs most. */
export function isLight(color: string): boolean {
  const {red, green, blue} = getComponents(color);
  return (red * 299 + green * 587 + blue * 114) / 1000 >= 128;
}

/** Reads "#abc", "#aabbcc", "rgb(1,2,3)" and "rgba(1,2,3,0.5)". */
function getComponents(color: string): ColorComponents {
  const functional = FUNCTIONAL_FORM.exec(color);
  if (functional) {
    const [, red, green, blue, alpha = '1'] = functional;
    return {red: Number(red), green: Number(green), blue: Number(blue), alpha: parseFloat(alpha)};
  }
  const digits = color.replace(/^#/, '');
  const hex = digits.length === 3 ? digits.replace(/./g, '$&$&') : digits;
  const byteAt = (start: number) => parseInt(hex.slice(start, start + 2), 16);
  return {red: byteAt(0), green: byteAt(2), blue: byteAt(4), alpha: 1};
}

function toRgba({red, green, blue, alpha}: ColorComponents): string {
  return `rgba(${red},${green},${blue},${alpha})`;
}

function toHex({red, green, blue}: ColorComponents): string {
  return `#${[red, green, blue].map((part) => part.toString(16).padStart(2, '0')).join('')}`;
}
