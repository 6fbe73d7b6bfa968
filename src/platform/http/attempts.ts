import {SECOND} from '@/constants/durations';
import {HTTP_TOO_MANY_REQUESTS, RETRY_DELAYS} from '@/constants/network';
import {emptyFunction} from '@/utils/functions';
import {delay} from '@/utils/promises';

import {Operation} from './operation';
import {CANCELLED, isTimedOut} from './transport_error';

/** A little less than the time after which a picture counts as silent. */
const LONGEST_PAUSE_MS = 9 * SECOND;

/**
 * Many requests fail together. If they also came back together, they would fail again. Behind a limit, most of them
 * need some seconds until it is their turn.
 */
export function pauseBeforeRetry(delayMs: number, status?: number, retryAfter?: string | null): number {
  const wanted = Number(retryAfter) || Number(status === HTTP_TOO_MANY_REQUESTS);
  return (delayMs + SECOND * wanted) * (1 + Math.random());
}

/** Asks whoever limits requests again after a pause, unless it wants to be left alone for long. */
export async function unlessLimited<Answer extends {status: number; headers?: HeadersInit}>(
  ask: () => Promise<Answer>,
  noteProgress: () => void = emptyFunction,
): Promise<Answer> {
  for (const delayMs of RETRY_DELAYS) {
    const answer = await ask();
    const retryAfter = new Headers(answer.headers).get('retry-after');
    if (answer.status !== HTTP_TOO_MANY_REQUESTS || Number(retryAfter) * SECOND > LONGEST_PAUSE_MS) {
      return answer;
    }
    noteProgress();
    await delay(Math.min(LONGEST_PAUSE_MS, pauseBeforeRetry(delayMs, answer.status, retryAfter)));
    noteProgress();
  }
  return ask();
}

/**
 * Makes one attempt for each of these times, and begins the next when the last was silent for so long. After a gap in
 * the network, an old connection often stays silent for ever, while a new one is answered at once.
 */
export function inAttempts<T>(
  [silenceMs, ...longer]: readonly number[],
  attempt: (silenceMs: number) => Promise<T>,
): Promise<T> {
  return attempt(silenceMs).catch((error: unknown) => {
    if (isTimedOut(error) && longer.length > 0) {
      return inAttempts(longer, attempt);
    }
    throw error;
  });
}

/** Stops the work when it has noted no progress for `silenceMs`, and when `outer` is aborted. */
export function unlessSilent<T>(
  silenceMs: number,
  work: (signal: AbortSignal, noteProgress: () => void) => Promise<T>,
  outer?: AbortSignal,
): Promise<T> {
  const operation = new Operation();
  outer?.addEventListener('abort', () => operation.stop(CANCELLED));
  return operation.run(() => work(operation.signal, operation.limitSilenceTo(silenceMs)));
}
