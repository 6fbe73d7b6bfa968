type Rgb = {red: number; green: number; blue: number};

/** The luminance at which black and white text contrast equally. */
const MIDDLE_LUMINANCE = 0.179;

/** Black or white, whichever reads better on a colour of six hex digits. Empty for any other length. */
export function getContrastingSimpleColor(hexColor: string): string {
  const digits = hexColor.replace(/^#/, '');
  if (digits.length !== 6) {
    return '';
  }
  const [red, green, blue] = [0, 2, 4].map((at) => parseInt(digits.slice(at, at + 2), 16));
  return luminanceOf({red, green, blue}) > MIDDLE_LUMINANCE ? '#000000' : '#FFFFFF';
}

/** The contrast of two colours, from 1 for equal ones to 21 for black and white. */
export function contrastBetween(one: Rgb, other: Rgb): number {
  const [dark, light] = [luminanceOf(one), luminanceOf(other)].sort((a, b) => a - b);
  return (light + 0.05) / (dark + 0.05);
}

function luminanceOf({red, green, blue}: Rgb): number {
  return 0.2126 * toLinear(red / 255) + 0.7152 * toLinear(green / 255) + 0.0722 * toLinear(blue / 255);
}

function toLinear(channel: number): number {
  return channel <= 0.04045 ? channel / 12.92 : ((channel + 0.055) / 1.055) ** 2.4;
}
