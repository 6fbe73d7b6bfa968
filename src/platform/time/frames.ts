/*
 * Schedules work for the next frame or an idle moment, each as a cancellable `Timer`.
 */
import type {Timer} from '@/platform/types';

import {startTimer} from './long_timer';

export function nextFrame(run: () => void): Timer {
  const handle = requestAnimationFrame(() => run());
  return {cancel: () => cancelAnimationFrame(handle)};
}

export function whenIdle(run: () => void): Timer {
  // Where idle callbacks do not exist, a timer of 0 ms replaces them.
  if (typeof requestIdleCallback === 'undefined') {
    return startTimer(0, run);
  }
  const handle = requestIdleCallback(() => run());
  return {cancel: () => cancelIdleCallback(handle)};
}
