// What the user reads right now, from the press that opens a channel or thread until they leave it.

import {
  first,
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
import {NavigationStore} from '@/managers/navigation/store';
import {isSeen} from '@/managers/security/cover';
import {device} from '@/platform/device';
import {createStore} from '@/utils/store';

/** Longer than a press on a channel takes on a slow phone. */
const LONGEST_DRAWING_MS = 2000;

const openChannel = createStore<{serverUrl: string; channelId: string} | undefined>(undefined);
const openThreadId = createStore('');

const isOpening = createStore(false);
const messagesDrawn = new Subject<void>();

/** The next time that nothing covers the channel list any more. */
const whenListShows$ = NavigationStore.currentScreen$.pipe(
  skip(1),
  first((screen) => screen === Screens.CHANNEL_LIST),
);

/** Gives the way to leave the channel, which does nothing once another one has been entered. */
export function enterChannel(serverUrl: string, channelId: string): () => void {
  const entered = {serverUrl, channelId};
  const leave = () => {
    if (openChannel.get() === entered) {
      openChannel.set(undefined);
    }
  };
  openChannel.set(entered);
  if (!device.isTablet()) {
    // Who goes back at once does so before there is a list of messages that could leave the channel.
    whenListShows$.subscribe(leave);
  }
  return leave;
}

/** Whether a message that comes there is read at once. On a phone it is so beneath a thread, too. */
export function isReadingChannel(serverUrl: string, channelId: string): boolean {
  const open = openChannel.get();
  return open?.serverUrl === serverUrl && open.channelId === channelId && isSeen();
}

/** The root post of the open thread, or the empty text. */
export const getCurrentThreadId = openThreadId.get;
export const setCurrentThreadId = openThreadId.set;

/** The messages of a channel or thread are about to be drawn. */
export function beginOpening(longestMs = LONGEST_DRAWING_MS): void {
  if (isOpening.get()) {
    return;
  }
  isOpening.set(true);
  merge(messagesDrawn, whenListShows$, timer(longestMs))
    .pipe(take(1))
    .subscribe(() => isOpening.set(false));
}

export function noteMessagesDrawn(): void {
  messagesDrawn.next();
}

/** For work that would hold up the messages of what opens. Tells once, and at once where nothing does. */
export function whenOpened(): Observable<unknown> {
  return isOpening.observe().pipe(first((is) => !is));
}

/** The same for a stream whose changes draw something that the opening channel covers. */
export function holdWhileOpening<T>(): MonoTypeOperatorFunction<T> {
  return switchMap((value, index) => (index > 0 ? whenOpened().pipe(map(() => value)) : of(value)));
}
