import type {Timer} from '@/platform/types';

import type {TimeDriver} from '.';
import {nextFrame, whenIdle} from './frames';
import {startTimer} from './long_timer';

export const driver: TimeDriver = {startBackgroundTimer: startTimer, nextFrame, afterFrame, whenIdle};

/** Uses a message, because a timer would only run after all answers that are already waiting. */
function afterFrame(run: () => void): Timer {
  const {port1, port2} = new MessageChannel();
  port1.onmessage = run;
  const frame = nextFrame(() => port2.postMessage(undefined));
  return {
    cancel() {
      frame.cancel();
      port1.close();
    },
  };
}
