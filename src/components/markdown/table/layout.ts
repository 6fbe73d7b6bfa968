import {sum} from '@/utils/lists';

type Device = {isTablet: boolean; width: number; height: number};

const CELL_MIN_WIDTH = 96;
const CELL_MAX_WIDTH = 192;
const MARGINS = 10;
/** In wider columns, on a desktop, the eye would lose its row. */
const STRETCHED_CELL_MAX_WIDTH = 320;

/** The padding, the line between two cells, and the horns of "ươ", which are not counted below. */
const AROUND_WORD = 2 * 8 + 1 + 2;
/** Longer words are broken, so they do not widen a column. */
const LONGEST_WORD = 16;

/** Measured in the bold font of the headings, since nothing tells the width of a text before it is drawn. */
const LETTERS_BY_WIDTH = {
  5.6: "!'(),-.:;IJ[]ijl",
  7.4: '/_frt{}',
  8.3: '"?csz',
  9.2: '$*+0123456789<=>EFLSZ^gvy|~',
  9.8: 'Taex',
  10.6: '#BCKPRVXYbdhknopqu',
  13.2: '&DGHNOQUĐДИНОУ',
  16.2: '%@MWmwЖМФШЩЫЮжмфшщыю',
};
const OTHER_LETTER = 11.6;
const LETTER_WIDTHS = new Map(
  Object.entries(LETTERS_BY_WIDTH).flatMap(([width, letters]) =>
    Array.from(letters, (letter): [string, number] => [letter, Number(width)]),
  ),
);
const ACCENTS = /\p{M}/gu;

type TableLayout = {
  /** The preview is as wide as the message, within these limits. */
  previewWidth: {min: number; max: number};
  fullWidth: number;
};

/** The least width for each column at which its words and numbers are not broken. */
export function widthsOfWords(rows: string[][], textScale: number): number[] {
  const widest: number[] = [];
  for (const [column, text] of rows.flatMap((cells) => [...cells.entries()])) {
    widest[column] = Math.max(widest[column] ?? 0, ...text.split(/\s+/).map(widthOf));
  }
  return widest.map((width) => Math.ceil(width * textScale) + AROUND_WORD);
}

function widthOf(word: string) {
  const letters = word.slice(0, LONGEST_WORD).normalize('NFD').replace(ACCENTS, '');
  return sum(Array.from(letters, (letter) => LETTER_WIDTHS.get(letter) ?? OTHER_LETTER));
}

/** The greatest number of rows, and of columns, in a preview. */
export function previewCountIn(width: number): number {
  return Math.max(1, Math.floor(width / CELL_MIN_WIDTH));
}

export function getTableLayout(
  numColumns: number,
  {isTablet, width, height}: Device,
  wordWidths: number[] = [],
): TableLayout {
  const previewCount = previewCountIn(width);
  const columns = Math.min(numColumns, previewCount);
  const wordsWidth = sum(wordWidths.slice(0, columns));
  const stretches = isTablet || numColumns === 2 || numColumns === 3 || (numColumns === 4 && width > height);
  const min = stretches ? wordsWidth : Math.max(columns * CELL_MIN_WIDTH, CELL_MAX_WIDTH, wordsWidth);
  // A table that can fit the window stays within it: a column just beyond the edge would seem to be missing.
  const roomy =
    numColumns <= previewCount ? Math.min(numColumns * CELL_MAX_WIDTH, width - MARGINS) : columns * CELL_MAX_WIDTH;
  return {
    previewWidth: {min, max: stretches ? Math.max(min, columns * STRETCHED_CELL_MAX_WIDTH) : min},
    fullWidth: Math.max(isTablet ? width - MARGINS : roomy, numColumns * CELL_MIN_WIDTH, sum(wordWidths)),
  };
}
