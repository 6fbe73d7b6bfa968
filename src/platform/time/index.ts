import type {Timer} from '@/platform/types';

import {driver} from './driver';

export {startTimer} from './long_timer';
export {clockAt, inZone, minutesEastOfUtc, type ZonedTime} from './zoned_time';

export interface TimeDriver {
  startBackgroundTimer: (ms: number, run: () => void) => Timer;
  nextFrame: (run: () => void) => Timer;
  afterFrame: (run: () => void) => Timer;
  whenIdle: (run: () => void) => Timer;
}

/** A timer that also ends while the app is in the background, where ordinary ones stand still. */
export const startBackgroundTimer = driver.startBackgroundTimer;

export const nextFrame = driver.nextFrame;

/** Runs something as soon as the next frame is drawn. */
export const afterFrame = driver.afterFrame;

export const whenIdle = driver.whenIdle;

/** Milliseconds with a fraction, for durations: unlike the wall clock it is never set back. */
export function preciseNow(): number {
  return performance.now();
}
