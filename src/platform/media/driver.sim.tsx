import {emptyFunction} from '@/utils/functions';

import type {MediaDriver} from '.';

export const control = {
  /** Each ringtone that was started, and 'stop' for each stop, in order. */
  played: [] as string[],
  reset() {
    control.played = [];
  },
};

export const driver: MediaDriver = {
  MediaPlayer: () => null,
  makeVideoStill: () => Promise.reject(new Error('Videos cannot be read here.')),
  ringtones: {
    prepare: emptyFunction,
    async start(sound) {
      control.played.push(sound);
    },
    async stop() {
      control.played.push('stop');
    },
  },
};
