import type {RowJump} from '..';
import {holdPressThroughScroll} from '../../runtime/browser_views/held_press';
import {Arrangement} from './boxes';

/** From the newest end of the content to a row's lower and upper edge. */
type Span = {start: number; end: number};

/** The geometry of a scrolling element in the terms of an inverted list: offsets and indexes count from the bottom. */
export class Viewport {
  /** 0 while another screen covers the list. */
  height = 0;
  contentHeight = 0;
  /** The distance to the oldest end. */
  scrollTop = 0;
  private arrangement = new Arrangement([], {keys: new Set(), heights: new Map()}, 0);
  private boxSpans: Span[] = [];
  /** Where the newest end would stand on the page if the list were scrolled to its oldest. */
  private unscrolledEnd?: number;

  constructor(
    private readonly scroller: HTMLElement,
    private readonly rows: HTMLElement,
  ) {}

  /**
   * Takes the page as it is now. Until the next change everything is read only once: every answer of the page leaves
   * objects that the browser frees late.
   */
  refresh(arrangement = this.arrangement): void {
    const {clientHeight, scrollHeight, scrollTop} = this.scroller;
    if (arrangement !== this.arrangement || scrollHeight !== this.contentHeight) {
      this.boxSpans = [];
    }
    this.arrangement = arrangement;
    this.height = clientHeight;
    this.contentHeight = scrollHeight;
    this.scrollTop = scrollTop;
    this.unscrolledEnd = undefined;
  }

  get offset(): number {
    const offset = Math.round(this.contentHeight - this.height - this.scrollTop);
    // The two heights are rounded, so on a zoomed page the very end can seem a point away.
    return offset > 1 ? offset : 0;
  }

  scrollTo(offset: number, animated: boolean): void {
    const top = offset > 0 ? this.contentHeight - this.height - offset : this.contentHeight;
    const glides = animated && !matchMedia('(prefers-reduced-motion: reduce)').matches;
    holdPressThroughScroll();
    this.scroller.scrollTo({top, behavior: glides ? 'smooth' : 'instant'});
    this.refresh();
  }

  scrollBy(points: number): void {
    holdPressThroughScroll();
    this.scroller.scrollBy({top: points, behavior: 'instant'});
    this.refresh();
  }

  /** From the oldest end of the content to the row's upper edge. */
  topOf(index: number): number {
    return this.contentHeight - this.spanOf(index).end;
  }

  spanOf(index: number): Span {
    const {boxes} = this.arrangement;
    const box = boxes.findLastIndex(({index: first}) => first <= index);
    const span = this.spanOfBox(box);
    if (boxes[box].gapHeight === undefined) {
      return span;
    }
    const edges = this.arrangement.edgesIn(box);
    const place = index - boxes[box].index;
    return {start: span.start + (place > 0 ? edges[place - 1] : 0), end: span.start + edges[place]};
  }

  offsetFor({index, viewPosition, viewOffset}: RowJump): number {
    const {start, end} = this.spanOf(index);
    return start - viewPosition * (this.height - (end - start)) - viewOffset;
  }

  /** The rows in view and within so many screens below and above it, as far as they are wanted. */
  indexesWithin(below: number, above: number, isWanted: (index: number) => boolean = () => true): number[] {
    const {offset, height} = this;
    const last = this.firstAbove(offset + (1 + above) * height);
    const indexes: number[] = [];
    for (let index = this.firstAbove(offset - below * height); index <= last; index++) {
      if (index < this.arrangement.rowCount && isWanted(index)) {
        indexes.push(index);
      }
    }
    return indexes;
  }

  percentInView(index: number): number {
    const {start, end} = this.spanOf(index);
    const shown = Math.min(end, this.offset + this.height) - Math.max(start, this.offset);
    return end > start ? (100 * shown) / (end - start) : 100;
  }

  /** The row nearest to the newest end whose upper edge is further from that end than `distance`. */
  private firstAbove(distance: number): number {
    const {boxes, rowCount} = this.arrangement;
    const box = firstWhere(boxes.length, (place) => this.spanOfBox(place).end > distance);
    const first = boxes[box]?.index ?? rowCount;
    if (boxes[box]?.gapHeight === undefined) {
      return first;
    }
    const edges = this.arrangement.edgesIn(box);
    const distanceInGap = distance - this.spanOfBox(box).start;
    return first + firstWhere(edges.length, (place) => edges[place] > distanceInGap);
  }

  private spanOfBox(box: number): Span {
    return (this.boxSpans[box] ??= this.measure(box));
  }

  private measure(box: number): Span {
    const {children} = this.rows;
    const {top, bottom} = children[children.length - 1 - box].getBoundingClientRect();
    this.unscrolledEnd ??= this.scroller.getBoundingClientRect().top + this.contentHeight;
    // Reads the scroll position anew: a timer can run before the list has heard of a scroll, and the result is kept.
    const newestEnd = this.unscrolledEnd - this.scroller.scrollTop;
    return {start: newestEnd - bottom, end: newestEnd - top};
  }
}

/** The first place that passes, or `end`. All after it must pass too. */
function firstWhere(end: number, test: (place: number) => boolean): number {
  let low = 0;
  let high = end;
  while (low < high) {
    const middle = Math.floor((low + high) / 2);
    if (test(middle)) {
      high = middle;
    } else {
      low = middle + 1;
    }
  }
  return low;
}
