/** In points of the window, and in milliseconds by the clock that dates presses. */
type Press = {x: number; y: number; at: number};

/** Nobody reads what has opened and presses it this fast. */
const DOUBLE_MS = 350;
/** How far apart the halves of a double press lie at most, in points. */
export const REACH = {finger: 24, mouse: 5};

let last: Press | undefined;
let hasMoved = false;

export function notePress(press: Press): void {
  last = press;
  hasMoved = false;
}

/** Tells that a page, a sheet or a dialog opens or closes. */
export function noteMove(): void {
  hasMoved = true;
}

/**
 * Whether this is the second half of a double press, and the first half has opened or closed something. What is there
 * now was not meant, nor was the opener a second time.
 */
export function isStray({x, y, at}: Press, reach: number): boolean {
  return hasMoved && last !== undefined && at - last.at < DOUBLE_MS && Math.hypot(x - last.x, y - last.y) < reach;
}
