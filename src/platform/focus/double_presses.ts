import {useEffect} from 'react';

/** In points of the window, and in milliseconds by the clock that dates presses. */
type Press = {x: number; y: number; at: number};

/**
 * The longest time from the first touch of a double press to the second. Nobody reads what has opened and taps it this
 * fast.
 */
export const DOUBLE_PRESS_MS = 350;
const NEAR = 24;

let last: Press | undefined;
let hasMoved = false;

export function rememberPress(press: Press): void {
  last = press;
  hasMoved = false;
}

/**
 * Whatever opens, closes or moves at a press calls this: the second half of a double press then reaches nothing, as it
 * was not meant for what is there now.
 */
export function dropSecondPress(): void {
  hasMoved = true;
}

/** Calls `dropSecondPress` when the view appears, and when it goes. */
export function useDropSecondPress(): void {
  useEffect(() => {
    dropSecondPress();
    return dropSecondPress;
  }, []);
}

/**
 * Whether this is the second half of a double press, and the first half has opened or closed something. A browser tells
 * by itself which clicks are double.
 */
export function isStray({x, y, at}: Press, isDouble?: boolean): boolean {
  const isQuick = last !== undefined && at - last.at < DOUBLE_PRESS_MS && Math.hypot(x - last.x, y - last.y) < NEAR;
  return hasMoved && (isDouble ?? isQuick);
}
