import {useEffect} from 'react';

/** In points of the window, and in milliseconds by the clock that dates presses. */
type Press = {x: number; y: number; at: number};

/** Nobody reads what has opened and taps it this fast. */
const DOUBLE_MS = 350;
const NEAR = 24;

let last: Press | undefined;
let hasMoved = false;

export function notePress(press: Press): void {
  last = press;
  hasMoved = false;
}

/** Tells that a page, a sheet, a dialog or a part of a page opens or closes. */
export function noteMove(): void {
  hasMoved = true;
}

/** For a view that opens and closes in place. */
export function useNotedMoves(): void {
  useEffect(() => {
    noteMove();
    return noteMove;
  }, []);
}

/**
 * Whether this is the second half of a double press, and the first half has opened or closed something. What is there
 * now was not meant, nor was the opener a second time. A browser tells by itself which clicks are double.
 */
export function isStray({x, y, at}: Press, isDouble?: boolean): boolean {
  const isQuick = last !== undefined && at - last.at < DOUBLE_MS && Math.hypot(x - last.x, y - last.y) < NEAR;
  return hasMoved && (isDouble ?? isQuick);
}
