import type {NativeScrollEvent, NativeSyntheticEvent} from 'react-native';

import type {InvertedListProps, RowJump} from '..';
import type {Arrangement, DrawnRows} from './boxes';
import {PositionKeeper} from './position_keeper';
import type {Viewport} from './viewport';

/** What the next scroll may bring into view is drawn at once, though never more than this. */
const LONGEST_REACH_SCREENS = 0.5;
/** While the list scrolls, each step draws a few of the rows within this distance, so that no frame takes long. */
const NEAR_SCREENS = 1;
const ROWS_A_SCROLL = 2;
const ROWS_A_BATCH = 3;

type ListState<Row> = {
  props: InvertedListProps<Row>;
  keys: string[];
  drawn: DrawnRows;
  arrangement: Arrangement;
  /** False while the list is opening and draws its first rows in another way. */
  isOpen: boolean;
};

type Timeout = ReturnType<typeof setTimeout>;

/** Looks at the list whenever it has moved or changed, and decides what to draw and what to report. */
export class ListController<Row> {
  readonly position: PositionKeeper;
  private readonly heights = new Map<string, number>();
  private batchTimer?: Timeout;
  private viewTimer?: Timeout;
  private reportedView = '';
  private reportedEnd?: string;
  /** `moved` is positive on the way to older rows. */
  private lastScroll = {offset: 0, moved: 0};

  constructor(
    private readonly viewport: Viewport,
    private state: ListState<Row>,
    private readonly draw: (rows: DrawnRows) => void,
  ) {
    this.position = new PositionKeeper(viewport);
  }

  onScroll(): void {
    const {offset} = this.viewport;
    this.lastScroll = {offset, moved: offset - this.lastScroll.offset};
    this.update(this.state, ROWS_A_SCROLL);
  }

  /** Call this after React has drawn, or after something has changed its size. */
  update(state: ListState<Row> = this.state, rowsAhead = 0): void {
    this.state = state;
    this.viewport.refresh(state.arrangement);
    if (this.viewport.height > 0) {
      this.position.update(state.keys, state.props.keepPosition.autoscrollToTopThreshold);
      state.props.scroll.onScroll?.(scrollEvent(this.viewport.offset));
      if (state.isOpen) {
        this.fillWindow(rowsAhead, NEAR_SCREENS);
      }
      this.watchViewable();
      this.reportEnd();
    }
  }

  scrollToIndex(jump: RowJump): void {
    const {keys, props} = this.state;
    if (jump.index in keys) {
      this.position.jumpToRow(jump);
    } else if (keys.length > 0) {
      props.onScrollToIndexFailed({index: jump.index, highestMeasured: keys.length - 1});
    }
  }

  /** Scrolls for the user, which ends a jump. */
  scrollBy(points: number): void {
    this.position.dropGoal();
    this.viewport.scrollBy(points);
  }

  stop(): void {
    clearTimeout(this.batchTimer);
    clearTimeout(this.viewTimer);
  }

  /** Draws what is in reach, and the nearest of the rows within that many screens. */
  private fillWindow(nearest: number, screens: number) {
    const {props, keys, drawn} = this.state;
    const {viewport} = this;
    const {moved} = this.lastScroll;
    const isMissing = (index: number) => index >= props.initialRows && !drawn.keys.has(keys[index]);
    const missingWithin = (distance: number) => viewport.indexesWithin(distance, distance, isMissing);
    const inView = viewport.indexesWithin(0, 0);
    const middle = inView[Math.floor(inView.length / 2)] ?? 0;
    const byDistance = missingWithin(screens).sort((a, b) => Math.abs(a - middle) - Math.abs(b - middle));
    const inReach = missingWithin(Math.min(Math.abs(moved) / viewport.height, LONGEST_REACH_SCREENS));
    const added = [...inReach, ...byDistance.slice(0, nearest)];
    const window = (props.windowScreens - 1) / 2;

    if (added.length > 0) {
      // Rows are let go a screen further out than they are drawn, so that none comes and goes at an edge. Those that a
      // scroll leaves behind go first, since all that stands on the page makes its frames longer.
      const [behind, ahead] = [screens + 1, window + 1];
      const [below, above] = moved > 0 ? [behind, ahead] : [ahead, behind];
      const kept = viewport.indexesWithin(below, above, (index) => !isMissing(index));
      const next = new Set([...kept, ...added].map((index) => keys[index]));
      this.measureLeaving(next);
      this.draw({keys: next, heights: this.heights});
    } else if (missingWithin(window).length > 0) {
      // Every scroll postpones the batch, because rows that get their true height would disturb it.
      clearTimeout(this.batchTimer);
      this.batchTimer = setTimeout(() => this.fillWindow(ROWS_A_BATCH, window), props.batchDelayMs);
    }
  }

  private measureLeaving(next: ReadonlySet<string>) {
    const {keys, drawn, arrangement} = this.state;
    for (const {index} of arrangement.boxes) {
      if (drawn.keys.has(keys[index]) && !next.has(keys[index])) {
        const {start, end} = this.viewport.spanOf(index);
        this.heights.set(keys[index], end - start);
      }
    }
  }

  /** A row counts once it has stayed in view for the least time. */
  private watchViewable() {
    if (this.viewTimer) {
      return;
    }
    const before = this.viewableIndexes();
    if (this.describe(before) === this.reportedView) {
      return;
    }
    const seen = new Set(before.map((index) => this.state.keys[index]));
    this.viewTimer = setTimeout(() => {
      this.viewTimer = undefined;
      this.reportViewable(this.viewableIndexes().filter((index) => seen.has(this.state.keys[index])));
      this.watchViewable();
    }, this.state.props.viewability.minimumViewTime);
  }

  private viewableIndexes() {
    const least = this.state.props.viewability.itemVisiblePercentThreshold;
    return this.viewport.indexesWithin(0, 0, (index) => this.viewport.percentInView(index) >= least);
  }

  private reportViewable(indexes: number[]) {
    const {data, onViewableChange} = this.state.props;
    const view = this.describe(indexes);
    if (view !== this.reportedView) {
      this.reportedView = view;
      onViewableChange(indexes.map((index) => ({index, isViewable: true, item: data[index]})));
    }
  }

  private describe(indexes: number[]) {
    return indexes.map((index) => `${index} ${this.state.keys[index]}`).join();
  }

  /** Reports the end once for each approach, and again if older rows have come and the end is still near. */
  private reportEnd() {
    const {keys, props} = this.state;
    // The very last row is often a date line, which stays the last while older posts of its day arrive.
    const end = keys.slice(-2).join();
    if (this.viewport.scrollTop > props.endReachedThreshold * this.viewport.height) {
      this.reportedEnd = undefined;
    } else if (props.onEndReached && keys.length > 0 && end !== this.reportedEnd) {
      this.reportedEnd = end;
      props.onEndReached();
    }
  }
}

/** As much of the toolkit's event as `useListScroll` reads. */
function scrollEvent(offset: number) {
  return {nativeEvent: {contentOffset: {x: 0, y: offset}}} as NativeSyntheticEvent<NativeScrollEvent>;
}
