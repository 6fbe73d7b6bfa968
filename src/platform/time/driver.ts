import {requireOptionalNativeModule} from 'expo';

import {startDetached} from '@/utils/detached';
import {logWarning} from '@/utils/log';

import type {TimeDriver} from '.';
import {nextFrame, whenIdle} from './frames';
import {startWatchedTimer} from './overdue';

const bridge = requireOptionalNativeModule<{wait(ms: number): Promise<void>}>('DeviceBridge');
let hasWarned = false;

export const driver: TimeDriver = {
  nextFrame,
  whenIdle,
  startBackgroundTimer(ms, run) {
    const timer = startWatchedTimer(ms, run);
    if (bridge) {
      startDetached(bridge.wait(ms).then(timer.end), 'Waiting in the background');
    } else if (!hasWarned) {
      hasWarned = true;
      logWarning('DeviceBridge is missing: timers stand still in the background');
    }
    return timer;
  },
};
