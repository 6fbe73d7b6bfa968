type Device = {isTablet: boolean; width: number; height: number};

const CELL_MIN_WIDTH = 96;
const CELL_MAX_WIDTH = 192;
const MARGINS = 10;

type TableLayout = {
  /** A preview shows so many rows, and so many columns. */
  previewCount: number;
  /** None where the preview stretches to the width of the message. */
  previewWidth?: number;
  fullWidth: number;
};

export function getTableLayout(numColumns: number, {isTablet, width, height}: Device): TableLayout {
  const previewCount = Math.max(1, Math.floor(width / CELL_MIN_WIDTH));
  const columns = Math.min(numColumns, previewCount);
  const stretches = isTablet || numColumns === 2 || numColumns === 3 || (numColumns === 4 && width > height);
  // A table that can be seen whole is: a column just beyond the window's edge would pass for missing.
  const roomy =
    numColumns <= previewCount ? Math.min(numColumns * CELL_MAX_WIDTH, width - MARGINS) : columns * CELL_MAX_WIDTH;
  return {
    previewCount,
    previewWidth: stretches ? undefined : Math.max(columns * CELL_MIN_WIDTH, CELL_MAX_WIDTH),
    fullWidth: Math.max(isTablet ? width - MARGINS : roomy, numColumns * CELL_MIN_WIDTH),
  };
}
