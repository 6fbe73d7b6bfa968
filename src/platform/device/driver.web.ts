import {uuidV4} from '@/platform/crypto';
import {createFact} from '@/platform/signal';
import {emptyFunction} from '@/utils/functions';

import type {ColorScheme, DeviceDriver} from '.';
import {keepAppearance} from './appearance';

// Below 33 the app shows its own "copied" notice, which is right in a browser.
const API_LEVEL = 29;
const USUAL_TEXT_SIZE = 16;
const ID_KEY = 'deviceId';

function mediaFact<Value>(query: string, valueOf: (matches: boolean) => Value) {
  const media = matchMedia(query);
  const fact = createFact(query, valueOf(media.matches));
  media.addEventListener('change', () => fact.set(valueOf(media.matches)));
  return fact;
}

function keptId() {
  try {
    const id = localStorage.getItem(ID_KEY) ?? uuidV4();
    localStorage.setItem(ID_KEY, id);
    return id;
  } catch {
    // A browser may refuse all storage; the page must still come up to say so.
    return uuidV4();
  }
}

const colorScheme = mediaFact<ColorScheme>('(prefers-color-scheme: dark)', (isDark) => (isDark ? 'dark' : 'light'));

export const driver: DeviceDriver = {
  identity: {osName: 'Browser', id: keptId(), isEdgeToEdge: false, statusBarHeight: 0},
  apiLevel: () => API_LEVEL,
  activityName: () => 'MainActivity',
  hasMouse: mediaFact('(pointer: coarse)', (isByTouch) => !isByTouch).get,
  textScale: parseFloat(getComputedStyle(document.documentElement).fontSize) / USUAL_TEXT_SIZE,
  tablet: mediaFact('(min-width: 768px)', (isWide) => isWide),
  desk: mediaFact('(min-width: 1200px) and (not (pointer: coarse))', (isDesk) => isDesk),
  colorScheme,
  chrome: {
    lockPortrait: emptyFunction,
    unlockOrientation: emptyFunction,
    setStatusBarHidden: emptyFunction,
    setNavigationBarColor: (_, isLight) => keepAppearance(isLight ? 'light' : 'dark', colorScheme.get()),
  },
};
