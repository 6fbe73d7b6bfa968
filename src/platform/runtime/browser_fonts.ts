import {Asset} from 'expo-asset';

const VIETNAMESE = 'U+0102-0103, U+0110-0111, U+0128-0129, U+0168-0169, U+01A0-01A1, U+01AF-01B0, U+1EA0-1EF9';
const ROMANIAN = 'U+0218-021B';
const CYRILLIC = 'U+0400-04FF';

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
}

function sourceOf(file: number) {
  return `url("${Asset.fromModule(file).uri}")`;
}
