import type {Timer} from '@/platform/types';

import type {TimeDriver} from '.';
import {nextFrame, whenIdle} from './frames';
import {startTimer} from './long_timer';

export const driver: TimeDriver = {startBackgroundTimer: startTimer, nextFrame, afterFrame, whenIdle};

/** A message, since a timer comes after all the answers that wait by then. */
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
