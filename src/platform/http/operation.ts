import {startTimer} from '@/platform/time';
import type {Timer} from '@/platform/types';

import {asTransportError, TIMED_OUT, TransportError} from './transport_error';

/** One request or transfer while it runs: it can be stopped, and it knows why it was. */
export class Operation {
  private readonly controller = new AbortController();
  private readonly timers = new Set<Timer>();
  private fail?: (error: TransportError) => void;

  get signal(): AbortSignal {
    return this.controller.signal;
  }

  /** Settles as the work does, or at once when the operation is stopped. Only ever rejects with a `TransportError`. */
  run<Result>(work: () => Promise<Result>): Promise<Result> {
    return new Promise<Result>((resolve, reject) => {
      this.fail = reject;
      work().then(resolve, (error: unknown) => reject(asTransportError(error)));
    }).finally(() => this.timers.forEach((timer) => timer.cancel()));
  }

  stop(reason: string): void {
    this.fail?.(new TransportError(reason));
    this.controller.abort();
  }

  /** Stops the operation unless the timer is cancelled in time. */
  limitTo(ms: number): Timer {
    return this.after(ms, () => this.stop(TIMED_OUT));
  }

  /**
   * A signal for one of several attempts: it ends with the operation, or after `patience` unless it is released before.
   */
  startAttempt(patience: number | undefined, onSilence: () => void): {signal: AbortSignal; release: () => void} {
    if (patience === undefined) {
      return {signal: this.signal, release() {}};
    }
    const attempt = new AbortController();
    const timer = this.after(patience, () => {
      attempt.abort();
      onSilence();
    });
    this.signal.addEventListener('abort', () => attempt.abort());
    return {signal: attempt.signal, release: () => timer.cancel()};
  }

  /** Stops the operation when the returned function has not been called for `ms`. */
  limitSilenceTo(ms: number): () => void {
    let limit = this.limitTo(ms);
    return () => {
      limit.cancel();
      this.timers.delete(limit);
      limit = this.limitTo(ms);
    };
  }

  /** Resolves after that time, but never if the operation is stopped before. */
  pause(ms: number): Promise<void> {
    return new Promise((resolve) => this.after(ms, resolve));
  }

  private after(ms: number, run: () => void): Timer {
    if (this.signal.aborted) {
      return {cancel() {}};
    }
    const timer = startTimer(ms, run);
    this.timers.add(timer);
    return timer;
  }
}
