import {Asset} from 'expo-asset';

import {whenIdle} from '../time';

const VIETNAMESE = 'U+0102-0103, U+0110-0111, U+0128-0129, U+0168-0169, U+01A0-01A1, U+01AF-01B0, U+1EA0-1EF9';
const ROMANIAN = 'U+0218-021B';
const CYRILLIC = 'U+0400-04FF';
const EMOJI = [
  'U+200D, U+20E3, U+2139, U+2194-21AA, U+2300-23FF, U+24C2, U+25AA-27BF, U+2934-2935, U+2B05-2B55, U+3030-303D',
  'U+3297-3299, U+FE0F, U+1F000-1FAFF, U+E0020-E007F',
].join();
/**
 * For texts that name no font. `browser_views/text.tsx` asks for it. Linux gives its own font for "Emoji", in which
 * blanks and digits are as wide as an emoji.
 */
const FAMILY_OF_BARE_EMOJI = 'BareEmoji';
const EMOJI_FILE: number = require('../../../assets/fonts/emoji.woff2');
const VERSION_OF_FILE = 15;
/** One emoji of each recent version of the standard, the newest first. */
const SAMPLES = new Map([
  [16, '🫩'],
  [15.1, '🙂‍↔️'],
  [15, '🫨'],
  [14, '🫠'],
  [13.1, '😮‍💨'],
  [13, '🥲'],
  [12.1, '🧑‍🦰'],
  [12, '🥱'],
  [11, '🥰'],
]);

// A face that does not say how heavy it is would be made bold a second time.
const WEIGHTS = new Map([
  ['Light', '300'],
  ['SemiBold', '600'],
  ['Bold', '700'],
]);

export async function loadFonts(files: Record<string, number>): Promise<void> {
  const faces = Object.entries(files).flatMap(([family, file]) => {
    const [name, variant] = family.split('-');
    const weight = WEIGHTS.get(variant);
    const face = new FontFace(family, sourceOf(file), {weight});
    if (name !== 'Metropolis') {
      return [face];
    }
    // Metropolis lacks these letters.
    const standIn = files[`OpenSans-${variant}`] ?? files.OpenSans;
    return [
      face,
      new FontFace(family, sourceOf(standIn), {weight, unicodeRange: [VIETNAMESE, ROMANIAN, CYRILLIC].join()}),
    ];
  });
  faces.forEach((face) => document.fonts.add(face));
  await Promise.all(faces.map((face) => face.load()));
  whenIdle(() => hasEmoji() || addEmoji(faces));
}

/** The browser fetches the file when it has the first emoji to draw. */
function addEmoji(faces: FontFace[]) {
  const source = sourceOf(EMOJI_FILE);
  faces.forEach(({family, weight}) => {
    document.fonts.add(new FontFace(family, source, {weight, unicodeRange: EMOJI}));
  });
  document.fonts.add(new FontFace(FAMILY_OF_BARE_EMOJI, source, {unicodeRange: EMOJI}));
}

/**
 * The newest version of the emoji standard that the system can draw. What its font lacks shows as a box, or as two
 * emoji instead of one, and neither is as wide as an emoji.
 */
export function newestEmoji(): number {
  const widthOf = measuring();
  const drawn = [...SAMPLES].find(([, emoji]) => Math.abs(widthOf(emoji) - widthOf('😀')) < 1);
  return hasEmoji() ? (drawn?.[0] ?? 0) : VERSION_OF_FILE;
}

/**
 * Whether the system has emoji, which most Linux servers and containers lack. A font that has them joins a woman and a
 * rocket to one astronaut.
 */
function hasEmoji(): boolean {
  const widthOf = measuring();
  return widthOf('👩‍🚀') < 1.5 * widthOf('👩');
}

function measuring(): (text: string) => number {
  const context = document.createElement('canvas').getContext('2d');
  return (text) => context?.measureText(text).width ?? 0;
}

function sourceOf(file: number) {
  return `url("${Asset.fromModule(file).uri}")`;
}
