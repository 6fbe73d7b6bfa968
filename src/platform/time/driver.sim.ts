/*
 * Replaces frames and idle time with plain timers, so fake clocks can drive them.
 */
import type {TimeDriver} from '.';
import {startTimer} from './long_timer';

const FRAME_MS = 16;

export const driver: TimeDriver = {
  startBackgroundTimer: startTimer,
  nextFrame: (run) => startTimer(FRAME_MS, run),
  afterFrame: (run) => startTimer(FRAME_MS, run),
  whenIdle: (run) => startTimer(0, run),
};
