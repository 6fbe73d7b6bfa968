import type {OffsetJump, RowJump} from '..';
import type {Viewport} from './viewport';

/** How long a jump is corrected while the rows around its goal get their true heights. */
const GOAL_LASTS_MS = 1000;
const LONGEST_ANIMATION_SCREENS = 2;

type Goal = {offset: () => number | undefined; headingFor: number; until: number};
type Anchor = {key: string; top: number};

/** Keeps what the user reads in its place while rows come, go and change their height. */
export class PositionKeeper {
  private keys: string[] = [];
  private before = {offset: 0, scrollTop: 0, height: 0, contentHeight: 0, anchors: [] as Anchor[]};
  private goal?: Goal;

  constructor(private readonly viewport: Viewport) {}

  /**
   * Takes the rows as they are drawn now. Within `followWithin` of the newest end, the list follows a new row, also
   * when it has only just jumped there.
   */
  update(keys: string[], followWithin: number): void {
    const {viewport, before} = this;
    const goal = this.goal && Date.now() < this.goal.until ? this.goal : undefined;
    const hasNewRow = keys[0] !== this.keys[0];
    const isResized = viewport.contentHeight !== before.contentHeight || viewport.height !== before.height;
    this.keys = keys;

    if (hasNewRow && (goal?.headingFor ?? before.offset) <= followWithin) {
      this.dropGoal();
      viewport.scrollTo(0, false);
    } else if (goal) {
      this.approach(goal, isResized);
    } else if (isResized && before.offset === 0) {
      viewport.scrollTo(0, false);
    } else {
      this.returnToAnchor();
    }
    this.remember();
  }

  jumpToOffset({offset, animated}: OffsetJump): void {
    this.aim(() => offset, animated);
  }

  jumpToRow(jump: RowJump): void {
    const key = this.keys[jump.index];
    this.aim(() => {
      const index = this.keys.indexOf(key);
      return index < 0 ? undefined : this.viewport.offsetFor({...jump, index});
    }, jump.animated);
  }

  /** The user's own scrolling always wins. */
  dropGoal(): void {
    this.goal = undefined;
  }

  private aim(offset: Goal['offset'], animated: boolean) {
    const {viewport} = this;
    viewport.refresh();
    const headingFor = offset() ?? viewport.offset;
    const isNear = Math.abs(headingFor - viewport.offset) <= LONGEST_ANIMATION_SCREENS * viewport.height;
    this.goal = {offset, headingFor, until: Date.now() + GOAL_LASTS_MS};
    viewport.scrollTo(headingFor, animated && isNear);
  }

  /** Only the first move is animated: an animation that began anew at each correction would never arrive. */
  private approach(goal: Goal, isResized: boolean) {
    const offset = goal.offset();
    if (offset !== undefined && (isResized || Math.abs(offset - goal.headingFor) > 2)) {
      goal.headingFor = offset;
      this.viewport.scrollTo(offset, false);
    }
  }

  /**
   * The browser's own anchoring comes first, since only that can correct a wheel's or key's running animation.
   * Some browsers have none, and all of them leave it off at the very top, or now and then while a script scrolls:
   * the list has then moved, but not by what the rows did.
   */
  private returnToAnchor() {
    const {viewport, keys, before} = this;
    const anchor = before.anchors.find(({key}) => keys.includes(key));
    const shift = anchor ? viewport.topOf(keys.indexOf(anchor.key)) - anchor.top : 0;
    const moved = viewport.scrollTop - before.scrollTop;
    const isAnchored = viewport.scrollTop > 0 && moved !== 0 && Math.abs(moved - shift) < viewport.height;
    if (Math.abs(shift) >= 0.5 && !(isAnchored && CSS.supports('overflow-anchor', 'auto'))) {
      viewport.scrollBy(shift);
    }
  }

  private remember() {
    const {viewport, keys} = this;
    const {offset, scrollTop, height, contentHeight} = viewport;
    const anchors = viewport.indexesWithin(0, 0).map((index) => ({key: keys[index], top: viewport.topOf(index)}));
    this.before = {offset, scrollTop, height, contentHeight, anchors};
  }
}
