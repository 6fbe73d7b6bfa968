import {map, of} from 'rxjs';

import {useObserved} from '@/database/hooks';
import {gatherAboveHome} from '@/managers/navigation/above_home';
import {beginOpening, whenOpened} from '@/managers/reading';
import {appState} from '@/platform/app_state';
import {useIsTablet} from '@/platform/device';
import {files} from '@/platform/files';
import type {Target} from '@/platform/router';
import {emptyFunction} from '@/utils/functions';

/** Ends the wait in case nothing reports that the messages are drawn. Longer than a slow phone needs for that. */
const LONGEST_WAIT_MS = 10_000;

/** An opening has succeeded after this time. Pictures are drawn after the text, and can freeze the app too. */
const PROVEN_AFTER_MS = 3000;
/**
 * This folder exists while a channel, a thread or another host's picture opens. It stays behind when the app freezes
 * and is closed. A folder, because it can be made synchronously.
 */
const MARK = `${files.documentDir}/opening`;

/** Reopens the last channel or thread. Gives its screen, unless its data has to be fetched first. */
export function reopen(open: () => Promise<unknown>): Promise<Target | undefined> {
  beginOpening(LONGEST_WAIT_MS);
  return gatherAboveHome(open);
}

let stopWatching = emptyFunction;

/**
 * Call this for all that can freeze the app: each channel and thread that opens, and each picture of another host.
 * After a freeze, the next start reopens nothing.
 */
export function watchForFreeze(): void {
  stopWatching();
  files.makeDir(MARK);
  const proving = setTimeout(noteNoFreeze, PROVEN_AFTER_MS);
  const background = appState.onChange(noteNoFreeze);
  stopWatching = () => {
    clearTimeout(proving);
    background.remove();
  };
}

/** The app still runs, so it has not frozen on what it opened last. */
export function noteNoFreeze(): void {
  stopWatching();
  files.remove(MARK);
}

/** Whether the app froze on what it opened last. Only the first call can give true. */
export function hasLastOpeningFailed(): boolean {
  const hasFailed = files.exists(MARK);
  files.remove(MARK);
  return hasFailed;
}

/** False while a phone reopens messages above the home. Drawing the home first would delay them. */
export function useIsHomeDue(): boolean {
  const isTablet = useIsTablet();
  return useObserved(() => (isTablet ? of(true) : whenOpened().pipe(map(() => true))), [isTablet]) ?? false;
}
