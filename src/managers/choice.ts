// What the user chooses to open counts from the press on. The newest choice holds, however late a server answers.

import {skip, Subscription, timer} from 'rxjs';

import type {ActionResult} from '@/actions/frame';
import {Events} from '@/constants/events';
import {Screens} from '@/constants/screens';
import {onBack} from '@/platform/back_button';
import {catchTyping, holdTyping} from '@/platform/composer_input';
import {events} from '@/platform/events';
import {dropSecondPress} from '@/platform/focus';
import {keyboard} from '@/platform/keyboard';
import {startDetached} from '@/utils/detached';
import {emptyFunction} from '@/utils/functions';
import {newestRun} from '@/utils/newest_run';
import {createStore} from '@/utils/store';

import {watchForFreeze} from './launch/reopening';
import {NavigationStore} from './navigation/store';

type ChoiceOptions = {unasked?: boolean; sendsEarly?: boolean; keepTyped?: (text: string) => unknown};

const choices = newestRun();

/** The choice that waits for a server. Unsubscribing gives it up. */
let waiting = Subscription.EMPTY;

/** An answer that comes sooner needs no sign of waiting. */
const SHOWN_AFTER_MS = 300;

/** Whether the page shows that a choice waits. */
export const showsWaiting = createStore(false);

/**
 * Notes that the user has chosen what to open, before anything else is done for it. Gives a function that tells whether
 * this is still the newest choice. For what opens from what is stored; `openAnswer` is for the rest. `placeId` names
 * the channel or thread, whose composer gets what is typed meanwhile, or `keepTyped` if the user goes on before it
 * shows. What opens by itself, as after the loss of a channel, is `unasked` and no choice of the user's. For
 * `sendsEarly` see `catchTyping`.
 */
export function beginChoice(
  placeId?: string,
  {unasked = false, sendsEarly, keepTyped}: ChoiceOptions = {},
): () => boolean {
  if (placeId) {
    watchForFreeze();
  }
  if (unasked) {
    return choices.watch();
  }
  waiting.unsubscribe();
  dropSecondPress();
  if (placeId) {
    events.emit(Events.BLUR_AND_DISMISS_KEYBOARD);
    catchTyping(placeId, {keep: keepTyped, sendsEarly});
  }
  return choices.begin();
}

/**
 * For a press whose page must close before a channel or thread can open. It counts at once, and what is typed meanwhile
 * waits for what opens.
 */
export function openAfter(close: () => Promise<unknown>, open: () => Promise<ActionResult>): Promise<ActionResult> {
  const isNewest = beginChoice();
  return holdingTyped(async () => {
    await close();
    return isNewest() ? open() : {};
  });
}

/** What is typed during the work waits for the channel or thread that it opens. If none opens, the text is dropped. */
export async function holdingTyped<T>(work: () => Promise<T>): Promise<T> {
  const dropTyped = holdTyping(emptyFunction);
  try {
    return await work();
  } finally {
    dropTyped();
  }
}

/** For what follows a press by itself: tells whether the user is still on that screen, and has chosen nothing since. */
export function noteStay(): () => boolean {
  const isNewest = choices.watch();
  const place = NavigationStore.getPlace();
  return () => isNewest() && NavigationStore.getPlace() === place;
}

/**
 * For what a server must answer first: asks it, and opens the answer. Until then the page shows that it is working, and
 * what is typed waits for the composer that opens.
 *
 * Any other choice gives this one up, and so do the back key, another screen, and a press into a field. Then nothing
 * opens, and this resolves at once as for a success: the user need not hear of a failure. What the server has made
 * shows in the lists.
 */
export async function openAnswer<Answer extends object>(
  ask: (isWanted: () => boolean) => Promise<ActionResult<Answer>>,
  open: (answer: Answer) => Promise<ActionResult>,
  {isFromNotification = false} = {},
): Promise<ActionResult> {
  waiting.unsubscribe();
  dropSecondPress();
  choices.begin();
  const wait = new Subscription();
  const giveUp = () => wait.unsubscribe();
  waiting = wait;
  const dropTyped = holdTyping(giveUp);
  startDetached(keyboard.dismiss(), 'Dismissing the keyboard');
  const givenUp = new Promise<undefined>((resolve) => wait.add(() => resolve(undefined)));
  wait.add(dropTyped);
  // While the app starts, screens open by themselves: that does not give the choice up.
  if (NavigationStore.isScreenInStack(Screens.HOME)) {
    wait.add(NavigationStore.focusedScreen$.pipe(skip(1)).subscribe(giveUp));
  }
  const goingBack = onBack(() => (giveUp(), false));
  wait.add(() => goingBack.remove());
  // A notification can bring the app back with its keyboard still open, though nobody is typing.
  if (!isFromNotification) {
    const typing = keyboard.onShow(giveUp);
    wait.add(() => typing.remove());
  }
  wait.add(timer(SHOWN_AFTER_MS).subscribe(() => showsWaiting.set(true)));
  wait.add(() => showsWaiting.set(false));

  try {
    const answer = await Promise.race([ask(() => !wait.closed), givenUp]);
    if (!answer || 'error' in answer) {
      return answer ?? {};
    }
    // The composer that opens takes over what was typed.
    wait.remove(dropTyped);
    giveUp();
    return await open(answer);
  } finally {
    giveUp();
    dropTyped();
  }
}
