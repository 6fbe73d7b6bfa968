/** The luminance at which black and white text contrast equally. */
const MIDDLE_LUMINANCE = 0.179;

/** Black or white, whichever reads better on a colour of six hex digits. Empty for any other length. */
export function getContrastingSimpleColor(hexColor: string): string {
  const digits = hexColor.replace(/^#/, '');
  if (digits.length !== 6) {
    return '';
  }
  const [red, green, blue] = [0, 2, 4].map((at) => toLinear(parseInt(digits.slice(at, at + 2), 16) / 255));
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue > MIDDLE_LUMINANCE ? '#000000' : '#FFFFFF';
}

function toLinear(channel: number): number {
  return channel <= 0.04045 ? channel / 12.92 : ((channel + 0.055) / 1.055) ** 2.4;
}
