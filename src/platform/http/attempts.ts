import {SECOND} from '@/constants/durations';
import {HTTP_TOO_MANY_REQUESTS, RETRY_DELAYS} from '@/constants/network';
import {delay} from '@/utils/promises';

import {Operation} from './operation';
import {CANCELLED, isLasting, isTimedOut} from './transport_error';

/** The longest single pause: a little less than the time after which a picture counts as silent. */
const LONGEST_PAUSE_MS = 9 * SECOND;

/** The most that all pauses of a request may take together: somebody may be looking at a spinner. */
const LONGEST_PAUSES_MS = 15 * SECOND;

type Repetition = {
  /** Does no harm if it is done twice. So it is also repeated after a fault of the server, and without an answer. */
  isRepeatable?: boolean;
  pause?: (ms: number) => Promise<void>;
};

/**
 * Asks again after a pause, up to three times, while the server refuses the request as one too many. An answer stands
 * if it wants a longer pause than anybody would wait.
 */
export async function repeatWhileRefused<Answer extends {code?: number; status?: number; headers?: HeadersInit}>(
  ask: (place: number) => Promise<Answer>,
  {isRepeatable = false, pause = delay}: Repetition = {},
): Promise<Answer> {
  let leftMs = LONGEST_PAUSES_MS;
  for (const [place, delayMs] of RETRY_DELAYS.entries()) {
    const answer = await ask(place).catch((error: unknown) => {
      if (!isRepeatable || isLasting(error)) {
        throw error;
      }
    });
    const status = answer?.code ?? answer?.status ?? 0;
    const isLimited = status === HTTP_TOO_MANY_REQUESTS;
    // Behind a limit, most requests need some seconds until it is their turn.
    const wanted = SECOND * (Number(new Headers(answer?.headers).get('retry-after')) || Number(isLimited));
    const mayPass = isLimited || (isRepeatable && status >= 500);
    const longestMs = Math.min(LONGEST_PAUSE_MS, leftMs);
    if (answer && !(mayPass && wanted <= longestMs)) {
      return answer;
    }
    // Many requests fail together. If they also came back together, they would fail again.
    const pauseMs = Math.min(longestMs, (delayMs + wanted) * (1 + Math.random()));
    leftMs -= pauseMs;
    await pause(pauseMs);
  }
  return ask(RETRY_DELAYS.length);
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
