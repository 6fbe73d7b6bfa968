import {sum} from '@/utils/lists';

type Device = {isTablet: boolean; width: number; height: number};

const CELL_MIN_WIDTH = 96;
const CELL_MAX_WIDTH = 192;
const MARGINS = 10;
/** The part of a phone's width that a message cannot use. */
const BESIDE_MESSAGE = 76;

const CELL_PADDING = 8;
const LETTER_WIDTH = 9.5;
/** Longer words are broken, so they do not widen a column. */
const LONGEST_WORD = 16;

type TableLayout = {
  /** The greatest number of rows, and of columns, in a preview. */
  previewCount: number;
  /** `undefined` if the preview takes the full width of the message. */
  previewWidth?: number;
  fullWidth: number;
};

/** The least width for each column at which its words and numbers are not broken. */
export function widthsOfWords(rows: string[][], textScale: number): number[] {
  const longest: number[] = [];
  for (const [column, text] of rows.flatMap((cells) => [...cells.entries()])) {
    const lengths = text.split(/\s+/).map((word) => word.length);
    longest[column] = Math.min(LONGEST_WORD, Math.max(longest[column] ?? 0, ...lengths));
  }
  return longest.map((length) => Math.ceil(length * LETTER_WIDTH * textScale) + 2 * CELL_PADDING);
}

export function getTableLayout(
  numColumns: number,
  {isTablet, width, height}: Device,
  wordWidths: number[] = [],
): TableLayout {
  const previewCount = Math.max(1, Math.floor(width / CELL_MIN_WIDTH));
  const columns = Math.min(numColumns, previewCount);
  const wordsWidth = sum(wordWidths.slice(0, columns));
  const isNarrow = numColumns === 2 || numColumns === 3 || (numColumns === 4 && width > height);
  const stretches = isTablet || (isNarrow && wordsWidth <= width - BESIDE_MESSAGE);
  // A table that can fit the window stays within it: a column just beyond the edge would seem to be missing.
  const roomy =
    numColumns <= previewCount ? Math.min(numColumns * CELL_MAX_WIDTH, width - MARGINS) : columns * CELL_MAX_WIDTH;
  return {
    previewCount,
    previewWidth: stretches ? undefined : Math.max(columns * CELL_MIN_WIDTH, CELL_MAX_WIDTH, wordsWidth),
    fullWidth: Math.max(isTablet ? width - MARGINS : roomy, numColumns * CELL_MIN_WIDTH, sum(wordWidths)),
  };
}
