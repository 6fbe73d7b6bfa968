import type {Theme} from '@/constants/themes';
import {contrastBetween} from '@/utils/contrast';

const READABLE = 4.5;
const SHADES = 20;
const VISIBLE = 1.5;

type ColorComponents = {red: number; green: number; blue: number; alpha: number};

const BLACK = {red: 0, green: 0, blue: 0};
const WHITE = {red: 255, green: 255, blue: 255};
const FUNCTIONAL_FORM = /^rgba?\((\d+),(\d+),(\d+)(?:,(\d*\.?\d+))?\)$/;

export function changeOpacity(color: string, opacity: number): string {
  const components = getComponents(color);
  return toRgba({...components, alpha: components.alpha * opacity});
}

/** The palest colour for texts and icons on the centre's background that is readable in all themes. */
export function dimmedColor(theme: Pick<Theme, 'centerChannelColor'>): string {
  return changeOpacity(theme.centerChannelColor, 0.75);
}

/**
 * The colour itself, or the nearest darker or lighter shade that is readable together with `other`. It does not matter
 * which of the two is the text's colour and which is the background's.
 */
export function readableWith(other: string, color: string): string {
  const beside = getComponents(other);
  const end = contrastBetween(beside, WHITE) > contrastBetween(beside, BLACK) ? '#ffffff' : '#000000';
  let shade = color;
  // The last shade is white or black, of which one is readable beside any colour.
  for (let step = 1; step <= SHADES && contrastBetween(beside, getComponents(shade)) < READABLE; step++) {
    shade = blendColors(color, end, step / SHADES, {asHex: true});
  }
  return shade;
}

/** Whether a text can be made out at all, however badly. */
export function isVisibleOn(background: string, color: string): boolean {
  return contrastBetween(getComponents(background), getComponents(color)) >= VISIBLE;
}

/**
 * The colour as "#aabbcc", as it looks on the ground. If no ground is given, the colour's transparency does not count.
 */
export function opaque(color: string, ground = color): string {
  return blendColors(ground, color, getComponents(color).alpha, {asHex: true});
}

/** The colour for a text on the centre's ground that has a tint of the same colour. */
export function readableOnTint(theme: Pick<Theme, 'centerChannelBg'>, color: string, opacity: number): string {
  return readableWith(blendColors(theme.centerChannelBg, color, opacity), color);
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

/** Whether the colour looks light. To the eye, green is the brightest part. */
export function isLight(color: string): boolean {
  const {red, green, blue} = getComponents(color);
  return (red * 299 + green * 587 + blue * 114) / 1000 >= 128;
}

/** Whether the functions here can read the text as a colour. */
export function isColor(text: string): boolean {
  return FUNCTIONAL_FORM.test(text) || /^#?([\da-f]{3}|[\da-f]{6}([\da-f]{2})?)$/i.test(text);
}

/** Reads "#abc", "#aabbcc", "rgb(1,2,3)" and "rgba(1,2,3,0.5)". */
function getComponents(color: string): ColorComponents {
  const functional = FUNCTIONAL_FORM.exec(color);
  if (functional) {
    const [red, green, blue] = functional.slice(1, 4).map((part) => Math.min(Number(part), 255));
    return {red, green, blue, alpha: Math.min(Number(functional[4] ?? 1), 1)};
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
