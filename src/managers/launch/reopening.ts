import {
  filter,
  first,
  firstValueFrom,
  map,
  merge,
  type MonoTypeOperatorFunction,
  type Observable,
  of,
  skip,
  Subject,
  switchMap,
  take,
  timer,
} from 'rxjs';

import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import {gatherAboveHome} from '@/managers/navigation/above_home';
import {NavigationStore} from '@/managers/navigation/store';
import {appState} from '@/platform/app_state';
import {useIsTablet} from '@/platform/device';
import {files} from '@/platform/files';
import type {Target} from '@/platform/router';
import {startDetached} from '@/utils/detached';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {createStore} from '@/utils/store';

/** Longer than a slow phone needs to draw the messages, in case that nothing tells of their end. */
const LONGEST_WAIT_MS = 10_000;

/** Pictures follow the text, and one of them can keep the device busy for good. */
const PROVEN_AFTER_MS = 3000;
/** A folder, since it stands at once. An app that a message has frozen leaves it behind. */
const MARK = `${files.documentDir}/reopening`;

/** Longer than a press on a channel takes on a slow phone. */
const LONGEST_DRAWING_MS = 1000;

const isReopening = createStore(false);
const messagesDrawn = new Subject<void>();

/** A channel that opens stands, or has been left again. */
const whenOpened = merge(
  messagesDrawn,
  NavigationStore.currentScreen$.pipe(
    skip(1),
    filter((screen) => screen === Screens.CHANNEL_LIST),
  ),
  timer(LONGEST_DRAWING_MS),
).pipe(take(1));

/** Opens the channel or thread that was open last. Gives its screen, unless that is still to come from the server. */
export function reopen(open: () => Promise<unknown>): Promise<Target | undefined> {
  isReopening.set(true);
  setTimeout(endReopening, LONGEST_WAIT_MS);
  startDetached(whenHomeShows().then(endReopening), 'Watching over the reopening');

  files.makeDir(MARK);
  const prove = () => {
    clearTimeout(proving);
    background.remove();
    files.remove(MARK);
  };
  const proving = setTimeout(prove, PROVEN_AFTER_MS);
  const background = appState.onChange(prove);
  return gatherAboveHome(open);
}

/** Whether the last start has never got through what it reopened. Says so once. */
export function hasLastReopeningFailed(): boolean {
  const hasFailed = files.exists(MARK);
  files.remove(MARK);
  return hasFailed;
}

/** What was open last may be gone, or be left again before its messages come. */
function whenHomeShows() {
  return firstValueFrom(NavigationStore.currentScreen$.pipe(filter((screen) => screen === Screens.CHANNEL_LIST)));
}

/** The messages of a channel or thread are drawn. */
export function noteMessagesDrawn(): void {
  endReopening();
  messagesDrawn.next();
}

/** For what follows the opening of a channel, and would hold up its messages. */
export async function whenMessagesDrawn(): Promise<void> {
  await firstValueFrom(whenOpened);
}

/** The same for a stream whose changes draw something that the opening channel covers. */
export function holdWhileOpening<T>(): MonoTypeOperatorFunction<T> {
  return switchMap((value, index) =>
    index > 0 && EphemeralStore.isSwitchingChannel() ? whenOpened.pipe(map(() => value)) : of(value),
  );
}

function endReopening() {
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
