import type {OffsetJump, RowJump} from '..';
import type {Viewport} from './viewport';

/** How long a jump is corrected while the rows around its goal get their true heights. */
const GOAL_LASTS_MS = 1000;
const LONGEST_ANIMATION_SCREENS = 2;

type Goal = {offset: () => number | undefined; animated: boolean; until: number; headingFor?: number};

/** Keeps what the user reads in its place while rows come, go and change their height. */
export class PositionKeeper {
  private keys: string[] = [];
  private anchors: {key: string; start: number}[] = [];
  private goal?: Goal;

  constructor(private readonly viewport: Viewport) {}

  /** Notes where the rows in view stand. */
  remember(): void {
    const {viewport, keys} = this;
    this.anchors = viewport.indexesWithin(0).map((index) => ({key: keys[index], start: viewport.spanOf(index).start}));
  }

  /** Takes the rows as they are drawn now. Within `followWithin` of the newest end, the list follows a new row. */
  restore(keys: string[], followWithin: number): void {
    const {viewport, goal} = this;
    const hasNewRow = keys[0] !== this.keys[0];
    this.keys = keys;

    if (goal && Date.now() < goal.until) {
      this.approach(goal);
    } else if (hasNewRow && viewport.offset <= followWithin) {
      viewport.scrollTo(0, false);
    } else if (viewport.offset >= 1) {
      this.returnToAnchor();
    }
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
    const distance = Math.abs((offset() ?? 0) - this.viewport.offset);
    const isNear = distance <= LONGEST_ANIMATION_SCREENS * this.viewport.height;
    this.goal = {offset, animated: animated && isNear, until: Date.now() + GOAL_LASTS_MS};
    this.approach(this.goal);
  }

  private approach(goal: Goal) {
    const offset = goal.offset();
    // Asking for the same offset again would start the animation anew.
    if (offset !== undefined && (goal.headingFor === undefined || Math.abs(offset - goal.headingFor) >= 1)) {
      goal.headingFor = offset;
      this.viewport.scrollTo(offset, goal.animated);
    }
  }

  private returnToAnchor() {
    const anchor = this.anchors.find(({key}) => this.keys.includes(key));
    const shift = anchor ? this.viewport.spanOf(this.keys.indexOf(anchor.key)).start - anchor.start : 0;
    if (Math.abs(shift) >= 0.5) {
      this.viewport.scrollTo(this.viewport.offset + shift, false);
    }
  }
}
