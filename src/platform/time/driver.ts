/*
 * Takes frames from `frames` and lets background timers race: the watched timer and the native
 * wait both lead to `end`, which runs the callback only once.
 */
import {deviceBridge} from '@/platform/device_bridge';
import {startDetached} from '@/utils/detached';
import {logWarning} from '@/utils/log';

import type {TimeDriver} from '.';
import {nextFrame, whenIdle} from './frames';
import {startWatchedTimer} from './overdue';

let hasWarned = false;

export const driver: TimeDriver = {
  nextFrame,
  // The second frame begins when the first one is drawn.
  afterFrame(run) {
    let frame = nextFrame(() => {
      frame = nextFrame(run);
    });
    // Reads `frame` only when called, so it cancels whichever of the two frames is pending.
    return {cancel: () => frame.cancel()};
  },
  whenIdle,
  startBackgroundTimer(ms, run) {
    const timer = startWatchedTimer(ms, run);
    if (deviceBridge) {
      startDetached(deviceBridge.wait(ms).then(timer.end), 'Waiting in the background');
    } else if (!hasWarned) {
      hasWarned = true;
      logWarning('DeviceBridge is missing: timers stand still in the background');
    }
    return timer;
  },
};
