// Follows what the user types and presses, so that nothing that opens by itself takes a letter or a press that was
// meant for something else.

import {debounceTime, firstValueFrom, type Observable, skip, take} from 'rxjs';

import {createStore} from './store';

/** After a pause of this length, the user can be shown something else. */
const REST_MS = 2000;

const last = createStore({at: 0, wasLetter: false});

export const noteTyped = () => last.set({at: Date.now(), wasLetter: true});
/** Ends a sentence, so that an answer to it may open at once. But the next one can follow in the same field. */
export const noteSent = () => last.set({at: 0, wasLetter: true});
export const notePressed = () => last.set({at: Date.now(), wasLetter: false});

/** Whether the user has typed, however long ago, and pressed nothing since. */
export const wroteLast = () => last.get().wasLetter;

/** Whether the user is in the middle of a sentence: has typed a moment ago, and pressed nothing since. */
export const isTyping = () => wroteLast() && Date.now() < last.get().at + REST_MS;

/**
 * Tells once, for what opens unasked. It always waits for a whole pause: on a page that has just opened, users are
 * about to write or press.
 */
export const handsRest$: Observable<unknown> = last.observe().pipe(debounceTime(REST_MS), take(1));

/** Tells of the next letter or press. */
export const handsMove$: Observable<unknown> = last.observe().pipe(skip(1), take(1));

/** Waits for the end of a sentence, before something opens in answer to a press: it would swallow the rest. */
export async function whenTypingPauses(): Promise<void> {
  if (isTyping()) {
    await firstValueFrom(handsRest$);
  }
}
