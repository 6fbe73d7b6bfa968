import {sum} from '@/utils/lists';

type Device = {isTablet: boolean; width: number; height: number};

const CELL_MIN_WIDTH = 96;
const CELL_MAX_WIDTH = 192;
const MARGINS = 10;
/** On a phone, what stands beside a message. */
const BESIDE_MESSAGE = 76;

const CELL_PADDING = 8;
const LETTER_WIDTH = 9.5;
/** Longer words are broken. */
const LONGEST_WORD = 16;

type TableLayout = {
  /** A preview shows so many rows, and so many columns. */
  previewCount: number;
  /** None where the preview stretches to the width of the message. */
  previewWidth?: number;
  fullWidth: number;
};

/** The least width of each column in which its words and numbers stay whole. */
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
  // A table that can be seen whole is: a column just beyond the window's edge would pass for missing.
  const roomy =
    numColumns <= previewCount ? Math.min(numColumns * CELL_MAX_WIDTH, width - MARGINS) : columns * CELL_MAX_WIDTH;
  return {
    previewCount,
    previewWidth: stretches ? undefined : Math.max(columns * CELL_MIN_WIDTH, CELL_MAX_WIDTH, wordsWidth),
    fullWidth: Math.max(isTablet ? width - MARGINS : roomy, numColumns * CELL_MIN_WIDTH, sum(wordWidths)),
  };
}
