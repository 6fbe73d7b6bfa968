import {readFileSync} from 'node:fs';

// All are drawn on a square of 100 by 100.

const NAVY = '#001f3f';
const TEAL = '#067c7b';
const MINT = '#35c8b4';
const SKY = '#25c0d9';

const BUBBLE = 'M50 17a32 32 0 1 1-14.6 60.5l-13.3 4.1a2 2 0 0 1-2.5-2.5l3.6-12.6A32 32 0 0 1 50 17Z';

/** The ground of the icon: deep water, lit from above. */
export const water = `
  <linearGradient id="water" x2="0.5" y2="1">
    <stop stop-color="#0b9c96"/><stop offset="0.45" stop-color="#05626f"/><stop offset="1" stop-color="${NAVY}"/>
  </linearGradient>
  <rect width="100" height="100" fill="url(#water)"/>`;

/** The mark: a speech bubble with three fish scales that form a V. */
export const mark = `<path d="${BUBBLE}" fill="#fff"/>${scales([MINT, SKY, TEAL], '#fff')}`;

/** The mark in one colour, for launchers that tint their icons. */
export const plainMark = `
  <mask id="cut"><path d="${BUBBLE}" fill="#fff"/>${scales(['#000', '#000', '#000'], '#fff')}</mask>
  <rect width="100" height="100" fill="#fff" mask="url(#cut)"/>`;

/** A tile that repeats without a seam. The app tints it, so only its transparency matters. */
export const scaleTile = [
  [50, -50],
  [0, 0],
  [100, 0],
  [50, 50],
  [0, 100],
  [100, 100],
]
  .map(
    ([x, y]) => `
  <radialGradient id="sheen${x}${y}" gradientUnits="userSpaceOnUse" cx="${x}" cy="${y}" r="50">
    <stop offset="0.45" stop-opacity="0"/><stop offset="1" stop-opacity="0.22"/>
  </radialGradient>
  <path d="M${x - 50} ${y}a50 50 0 0 0 100 0Z" fill="url(#sheen${x}${y})"/>
  <path d="M${x - 50} ${y}a50 50 0 0 0 100 0" fill="none" stroke="#000" stroke-opacity="0.6" stroke-width="2"/>`,
  )
  .join('');

export function rounded(drawing: string, radius: number): string {
  return `<clipPath id="corners"><rect width="100" height="100" rx="${radius}"/></clipPath>
  <g clip-path="url(#corners)">${drawing}</g>`;
}

export function scaled(drawing: string, factor: number): string {
  return `<g transform="translate(50 50) scale(${factor}) translate(-50 -50)">${drawing}</g>`;
}

/** A sign-on provider's symbol from Material Design Icons. */
export function providerLogo(name: string, color: string): string {
  const icon = readFileSync(require.resolve(`@mdi/svg/svg/${name}.svg`), 'utf8');
  return icon.replace('<svg', `<svg fill="${color}"`);
}

function scales([left, right, lower]: string[], gap: string): string {
  const scale = (x: number, y: number, fill: string) =>
    `<path d="M${x - 11.5} ${y}a11.5 11.5 0 0 0 23 0a11.5 11.5 0 0 1-11.5-11.5a11.5 11.5 0 0 1-11.5 11.5Z"
      fill="${fill}" stroke="${gap}" stroke-width="1.6" stroke-linejoin="round"/>`;
  return scale(38.5, 45, left) + scale(61.5, 45, right) + scale(50, 56.5, lower);
}
