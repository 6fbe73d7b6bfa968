import type {RowJump} from '..';

/** From the newest end of the content to a row's lower and upper edge. */
export type Span = {start: number; end: number};

/**
 * The geometry of a list that the browser itself holds at its bottom (`column-reverse`), in the terms of an inverted
 * list: offsets and indexes count from the bottom.
 */
export class Viewport {
  constructor(
    readonly scroller: HTMLElement,
    private readonly rows: HTMLElement,
  ) {}

  /** 0 while another screen covers the list. */
  get height(): number {
    return this.scroller.clientHeight;
  }

  get offset(): number {
    return Math.max(0, -this.scroller.scrollTop);
  }

  get distanceToOldestEnd(): number {
    return this.scroller.scrollHeight - this.height - this.offset;
  }

  scrollTo(offset: number, animated: boolean): void {
    this.scroller.scrollTo({top: -offset, behavior: animated ? 'smooth' : 'instant'});
  }

  spanOf(index: number): Span {
    const {children} = this.rows;
    const {top, bottom} = children[children.length - 1 - index].getBoundingClientRect();
    const newestEnd = this.scroller.getBoundingClientRect().bottom + this.offset;
    return {start: newestEnd - bottom, end: newestEnd - top};
  }

  offsetFor({index, viewPosition, viewOffset}: RowJump): number {
    const {start, end} = this.spanOf(index);
    return start - viewPosition * (this.height - (end - start)) - viewOffset;
  }

  /** The rows in view and within so many screens above and below it. */
  indexesWithin(screens: number): number[] {
    const from = this.offset - screens * this.height;
    const to = this.offset + (1 + screens) * this.height;
    const first = this.firstIndex(({end}) => end > from);
    const beyond = this.firstIndex(({start}) => start >= to);
    return Array.from({length: beyond - first}, (_, step) => first + step);
  }

  percentInView(index: number): number {
    const {start, end} = this.spanOf(index);
    const shown = Math.min(end, this.offset + this.height) - Math.max(start, this.offset);
    return end > start ? (100 * shown) / (end - start) : 100;
  }

  private firstIndex(test: (span: Span) => boolean): number {
    let low = 0;
    let high = this.rows.childElementCount;
    while (low < high) {
      const middle = Math.floor((low + high) / 2);
      if (test(this.spanOf(middle))) {
        high = middle;
      } else {
        low = middle + 1;
      }
    }
    return low;
  }
}
