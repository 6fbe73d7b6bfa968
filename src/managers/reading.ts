// Keeps track of what the user is reading, from the press that opens a channel or thread until they leave it.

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
import {unique} from '@/utils/lists';
import {createStore} from '@/utils/store';

/** Longer than a press on a channel takes on a slow phone. */
const LONGEST_DRAWING_MS = 2000;

const openChannel = createStore<{serverUrl: string; channelId: string} | undefined>(undefined);
/** The open threads by their root posts, the uppermost last, and the one that `opens` but has no screen yet. */
const threads = createStore<{open: readonly string[]; opens: string}>({open: [], opens: ''});

const isOpening = createStore(false);
const messagesDrawn = new Subject<void>();

/** Emits once, the next time that the channel list is the top screen. */
const whenListShows$ = NavigationStore.currentScreen$.pipe(
  skip(1),
  first((screen) => screen === Screens.CHANNEL_LIST),
);

/** Notes which channel the user reads. Gives a function to call when they leave it, also if another is read by then. */
export function beginReading(serverUrl: string, channelId: string): () => void {
  const entered = {serverUrl, channelId};
  const leave = () => {
    if (openChannel.get() === entered) {
      openChannel.set(undefined);
    }
  };
  openChannel.set(entered);
  if (!device.isTablet()) {
    // If the user goes back at once, there is no message list yet that would leave the channel.
    whenListShows$.subscribe(leave);
  }
  return leave;
}

/** Whether new messages in the channel are read at once. On a phone, that includes a channel beneath a thread. */
export function isReadingChannel(serverUrl: string, channelId: string): boolean {
  return getChannelBeingRead(serverUrl) === channelId;
}

/** The server's channel that is being read, or the empty string. */
export function getChannelBeingRead(serverUrl: string): string {
  const open = openChannel.get();
  return open?.serverUrl === serverUrl && isSeen() ? open.channelId : '';
}

/**
 * The root post of the thread that the user reads, or the empty string. This thread is updated first, and its replies
 * cause no notifications. Under other pages it stays the current one, until another thread opens above it.
 */
export const getCurrentThreadId = () => currentOf(threads.get());
export const useCurrentThreadId = () => threads.useValue(currentOf);

const currentOf = ({open, opens}: {open: readonly string[]; opens: string}) => opens || (open.at(-1) ?? '');

/** Makes a thread the current one, from the press that opens it. The empty string takes that back. */
export const setCurrentThreadId = (rootId: string) => threads.set({...threads.get(), opens: rootId});

/** Notes that a thread is open. Gives a function to call when it is left: the thread beneath is then current again. */
export function enterThread(rootId: string): () => void {
  threads.set({open: [...threads.get().open, rootId], opens: ''});
  return () => {
    const {open, opens} = threads.get();
    const place = open.lastIndexOf(rootId);
    // A notice can have opened it once more while it was open.
    threads.set({open: open.filter((_id, index) => index !== place), opens: opens === rootId ? '' : opens});
  };
}

/** The current thread, and those that lie beneath it. */
export const getOpenThreadIds = () => unique([...threads.get().open, getCurrentThreadId()]).filter(Boolean);

/** Call this just before the messages of a channel or thread are drawn. */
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

/** Emits when nothing is opening, maybe at once. For work that would delay the messages of a channel or thread. */
export function whenOpened(): Observable<unknown> {
  return isOpening.observe().pipe(first((is) => !is));
}

/** Delays all but the first value while a channel or thread opens, since that covers what the stream would redraw. */
export function holdWhileOpening<T>(): MonoTypeOperatorFunction<T> {
  return switchMap((value, index) => (index > 0 ? whenOpened().pipe(map(() => value)) : of(value)));
}
