const ESTIMATED_ROW_HEIGHT = 64;

/** Which rows are drawn, and how high the others last were. */
export type DrawnRows = {keys: ReadonlySet<string>; heights: ReadonlyMap<string, number>};

/** One element of the page: the drawn row `index`, or an empty gap for the undrawn rows from `index` on. */
type Box = {index: number; gapHeight?: number};

/**
 * Both lists count from the newest end. `edgesInGap` has for each undrawn row the distance from its gap's lower edge to
 * its own upper one: plain numbers, since each step of a scroll makes them anew for all rows.
 */
export type Arrangement = {boxes: Box[]; edgesInGap: number[]};

/** Undrawn neighbours share a box. With one each, every step of a scroll would lay out all rows that were ever loaded. */
export function arrange(keys: readonly string[], drawn: DrawnRows, alwaysDrawn: number): Arrangement {
  const boxes: Box[] = [];
  const edgesInGap = keys.map((key, index) => {
    if (index < alwaysDrawn || drawn.keys.has(key)) {
      boxes.push({index});
      return 0;
    }
    if (boxes.at(-1)?.gapHeight === undefined) {
      boxes.push({index});
    }
    const gap = boxes[boxes.length - 1];
    gap.gapHeight = (gap.gapHeight ?? 0) + (drawn.heights.get(key) ?? ESTIMATED_ROW_HEIGHT);
    return gap.gapHeight;
  });
  return {boxes, edgesInGap};
}
