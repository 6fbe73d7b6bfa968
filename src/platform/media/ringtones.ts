import {SECOND} from '@/constants/durations';
import {newestRun} from '@/utils/newest_run';

import type {Ringtones} from '.';

const SOUNDS = new Map<string, number>([
  ['calls_calm', require('../../../assets/sounds/calls_calm.mp3')],
  ['calls_cheerful', require('../../../assets/sounds/calls_cheerful.mp3')],
  ['calls_dynamic', require('../../../assets/sounds/calls_dynamic.mp3')],
  ['calls_urgent', require('../../../assets/sounds/calls_urgent.mp3')],
]);

/** `loop` plays a sound again and again, and gives what ends it. One sound rings at a time. */
export function ringtonesWith(loop: (sound: number) => Promise<() => void>): Omit<Ringtones, 'prepare'> {
  const starts = newestRun();
  let end: (() => void) | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function silence() {
    starts.cancel();
    clearTimeout(timer);
    end?.();
    end = undefined;
  }

  return {
    async start(name, seconds) {
      silence();
      const sound = SOUNDS.get(name);
      if (sound === undefined) {
        return;
      }
      const isNewest = starts.begin();
      const endThis = await loop(sound);
      if (!isNewest()) {
        endThis();
        return;
      }
      end = endThis;
      if (seconds > 0) {
        timer = setTimeout(silence, seconds * SECOND);
      }
    },
    async stop() {
      silence();
    },
  };
}
