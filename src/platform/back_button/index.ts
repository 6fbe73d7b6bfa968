import type {Subscription} from '@/platform/types';
import {logError} from '@/utils/log';

import {driver} from './driver';

/** In a browser, two keys count as the back key: its Back, and Escape. */
export type BackListener = (isEscape?: boolean) => boolean;

export interface BackButtonDriver {
  onBack(listener: BackListener): Subscription;
}

/** The latest listener is asked first; the first that answers true has taken the key. */
export function onBack(listener: BackListener): Subscription {
  return driver.onBack((isEscape) => {
    try {
      return listener(isEscape);
    } catch (error) {
      logError('A listener of the back key failed', error);
      return false;
    }
  });
}
