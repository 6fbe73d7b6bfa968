import {useState} from 'react';

import type {ScreenName} from '@/constants/screens';
import {oneSlot} from '@/utils/one_slot';

import {useAndroidHardwareBackHandler, useBackNavigation} from './back';
import {navigateBack} from './navigate';

const callback = oneSlot<unknown>();

/** Leaves a function or record for the screen that is opened next. */
export const setCallback = callback.set;

export const removeCallback = callback.remove;

/** What it is, only the two screens know. */
export function getCallback<T>(): T | undefined {
  return callback.get() as T | undefined;
}

/** For a screen that was left a callback: takes it at the first drawing, and clears it away on leaving. */
export function useCallbackScreen<T>(screen: ScreenName): T | undefined {
  const [taken] = useState(getCallback<T>);
  useBackNavigation(() => callback.removeIf(taken));
  useAndroidHardwareBackHandler(screen, navigateBack);
  return taken;
}
