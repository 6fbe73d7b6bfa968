import {first, type Observable} from 'rxjs';

import {createStore} from '@/utils/store';

/** A channel may be empty or gone, and then no messages will come. */
const LONGEST_WAIT_MS = 1500;

const isReopening = createStore(false);

/** The start is on its way to the channel or thread that was open last. */
export function beginReopening(): void {
  isReopening.set(true);
  setTimeout(endReopening, LONGEST_WAIT_MS);
}

/** Its messages are drawn. */
export function endReopening(): void {
  isReopening.set(false);
}

/** For work that can wait until then. Tells once, and at once where nothing is being reopened. */
export function whenReopened(): Observable<unknown> {
  return isReopening.observe().pipe(first((is) => !is));
}
