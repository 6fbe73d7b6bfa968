const ESTIMATED_ROW_HEIGHT = 64;

/** Which rows are drawn, and how high the others last were. */
export type DrawnRows = {keys: ReadonlySet<string>; heights: ReadonlyMap<string, number>};

/** One element of the page: the drawn row `index`, or an empty gap for the undrawn rows from `index` on. */
type Box = {index: number; gapHeight?: number};

/**
 * How rows and gaps follow each other, counted from the newest end. Undrawn neighbours share a box: with one each,
 * every step of a scroll would lay out all rows that were ever loaded.
 */
export class Arrangement {
  readonly boxes: Box[] = [];
  private readonly edges: number[][] = [];

  constructor(
    private readonly keys: readonly string[],
    private readonly drawn: DrawnRows,
    alwaysDrawn: number,
  ) {
    keys.forEach((key, index) => {
      if (index < alwaysDrawn || drawn.keys.has(key)) {
        this.boxes.push({index});
        return;
      }
      if (this.boxes.at(-1)?.gapHeight === undefined) {
        this.boxes.push({index});
      }
      const gap = this.boxes[this.boxes.length - 1];
      gap.gapHeight = (gap.gapHeight ?? 0) + this.heightOf(key);
    });
  }

  get rowCount(): number {
    return this.keys.length;
  }

  /** For each row of a gap, the distance from the gap's lower edge to its own upper one. Most gaps are never asked. */
  edgesIn(box: number): readonly number[] {
    let edge = 0;
    return (this.edges[box] ??= this.keys
      .slice(this.boxes[box].index, this.boxes[box + 1]?.index)
      .map((key) => (edge += this.heightOf(key))));
  }

  private heightOf(key: string) {
    return this.drawn.heights.get(key) ?? ESTIMATED_ROW_HEIGHT;
  }
}
