import {Operation} from './operation';
import {CANCELLED, isTimedOut} from './transport_error';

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
