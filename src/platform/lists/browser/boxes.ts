const ESTIMATED_ROW_HEIGHT = 64;

/** Which rows are drawn, and how high the others last were. */
export type DrawnRows = {keys: ReadonlySet<string>; heights: ReadonlyMap<string, number>};

/** One element of the page: the drawn row `index`, or an empty gap for the undrawn rows from `index` on. */
type Box = {index: number; gapHeight?: number};

/** A row's box, and in a gap its distances from the gap's lower edge. */
export type RowPlace = {box: number; inGap?: {start: number; end: number}};

/** Both lists count from the newest end. */
type Arrangement = {boxes: Box[]; places: RowPlace[]};

/** Undrawn neighbours share a box. With one each, every step of a scroll would lay out all rows that were ever loaded. */
export function arrange(keys: readonly string[], drawn: DrawnRows, alwaysDrawn: number): Arrangement {
  const boxes: Box[] = [];
  const places = keys.map((key, index) => {
    if (index < alwaysDrawn || drawn.keys.has(key)) {
      return {box: boxes.push({index}) - 1};
    }
    if (boxes.at(-1)?.gapHeight === undefined) {
      boxes.push({index});
    }
    const gap = boxes[boxes.length - 1];
    const start = gap.gapHeight ?? 0;
    gap.gapHeight = start + (drawn.heights.get(key) ?? ESTIMATED_ROW_HEIGHT);
    return {box: boxes.length - 1, inGap: {start, end: gap.gapHeight}};
  });
  return {boxes, places};
}
