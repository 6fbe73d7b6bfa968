import {filter, first, firstValueFrom, map, type Observable, of} from 'rxjs';

import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import {NavigationStore} from '@/managers/navigation/store';
import {appState} from '@/platform/app_state';
import {useIsTablet} from '@/platform/device';
import {files} from '@/platform/files';
import {startDetached} from '@/utils/detached';
import {delay} from '@/utils/promises';
import {createStore} from '@/utils/store';
import {waitForValue} from '@/utils/wait_for_value';

/** What is reopened may have to come from the server. */
const LONGEST_OPENING_MS = 2500;
const LONGEST_MOVE_MS = 500;
/** Longer than a slow phone needs to draw the messages, in case that nothing tells of their end. */
const LONGEST_WAIT_MS = 10_000;

/** Pictures follow the text, and one of them can keep the device busy for good. */
const PROVEN_AFTER_MS = 3000;
/** A folder, since it stands at once. An app that a message has frozen leaves it behind. */
const MARK = `${files.documentDir}/reopening`;

const isReopening = createStore(false);

/** The start is on its way to the channel or thread that was open last. */
export function beginReopening(opening: Promise<unknown>): void {
  isReopening.set(true);
  setTimeout(endReopening, LONGEST_WAIT_MS);
  startDetached(whenHomeShows(opening).then(endReopening), 'Watching over the reopening');

  files.makeDir(MARK);
  const prove = () => {
    clearTimeout(timer);
    background.remove();
    files.remove(MARK);
  };
  const timer = setTimeout(prove, PROVEN_AFTER_MS);
  const background = appState.onChange(prove);
}

/** Whether the last start has never got through what it reopened. Says so once. */
export function hasLastReopeningFailed(): boolean {
  const hasFailed = files.exists(MARK);
  files.remove(MARK);
  return hasFailed;
}

/** It may be gone, or be left again before its messages come. */
async function whenHomeShows(opening: Promise<unknown>) {
  const {currentScreen$} = NavigationStore;
  await Promise.race([opening, delay(LONGEST_OPENING_MS)]);
  await waitForValue(currentScreen$, (screen) => screen !== Screens.CHANNEL_LIST, LONGEST_MOVE_MS);
  await firstValueFrom(currentScreen$.pipe(filter((screen) => screen === Screens.CHANNEL_LIST)));
}

/** Its messages are drawn. */
export function endReopening(): void {
  isReopening.set(false);
}

/** For work that can wait until then. Tells once, and at once where nothing is being reopened. */
export function whenReopened(): Observable<unknown> {
  return isReopening.observe().pipe(first((is) => !is));
}

/** False while the messages that a phone reopens are about to cover the home: drawn first, it would hold them up. */
export function useIsHomeDue(): boolean {
  const isTablet = useIsTablet();
  return useObserved(() => (isTablet ? of(true) : whenReopened().pipe(map(() => true))), [isTablet]) ?? false;
}
