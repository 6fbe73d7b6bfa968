import {map, of} from 'rxjs';

import {useObserved} from '@/database/hooks';
import {gatherAboveHome} from '@/managers/navigation/above_home';
import {beginOpening, whenOpened} from '@/managers/reading';
import {appState} from '@/platform/app_state';
import {useIsTablet} from '@/platform/device';
import {files} from '@/platform/files';
import type {Target} from '@/platform/router';
import {emptyFunction} from '@/utils/functions';

/** Longer than a slow phone needs to draw the messages, in case that nothing tells of their end. */
const LONGEST_WAIT_MS = 10_000;

/** Pictures follow the text, and one of them can keep the device busy for good. */
const PROVEN_AFTER_MS = 3000;
/** A folder, since it stands at once. An app that a message has frozen leaves it behind. */
const MARK = `${files.documentDir}/opening`;

/** Opens the channel or thread that was open last. Gives its screen, unless that is still to come from the server. */
export function reopen(open: () => Promise<unknown>): Promise<Target | undefined> {
  beginOpening(LONGEST_WAIT_MS);
  return gatherAboveHome(open);
}

let stopWatching = emptyFunction;

/** For every channel and thread that opens: if it freezes the app for good, the next start does not reopen it. */
export function watchOpening(): void {
  stopWatching();
  files.makeDir(MARK);
  const prove = () => {
    stopWatching();
    files.remove(MARK);
  };
  const proving = setTimeout(prove, PROVEN_AFTER_MS);
  const background = appState.onChange(prove);
  stopWatching = () => {
    clearTimeout(proving);
    background.remove();
  };
}

/** Whether the app has never got through what it opened last. Says so once. */
export function hasLastOpeningFailed(): boolean {
  const hasFailed = files.exists(MARK);
  files.remove(MARK);
  return hasFailed;
}

/** False while the messages that a phone reopens are about to cover the home: drawn first, it would hold them up. */
export function useIsHomeDue(): boolean {
  const isTablet = useIsTablet();
  return useObserved(() => (isTablet ? of(true) : whenOpened().pipe(map(() => true))), [isTablet]) ?? false;
}
