import type {Subscription} from '@/platform/types';
import {logError} from '@/utils/log';

import {driver} from './driver';

export interface BackButtonDriver {
  onBack(listener: () => boolean): Subscription;
}

/** The latest listener is asked first; the first that answers true has taken the key. A browser has two: Back and Escape. */
export function onBack(listener: () => boolean): Subscription {
  return driver.onBack(() => {
    try {
      return listener();
    } catch (error) {
      logError('A listener of the back key failed', error);
      return false;
    }
  });
}
