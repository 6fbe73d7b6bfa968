import {MINUTE, SECOND} from '@/constants/durations';

import {chunk} from './lists';

/** How long to wait before the next try: three seconds at first, then twice as long each time, up to five minutes. */
export function pauseAfter(earlierFailures: number): number {
  return Math.min(3 * SECOND * 2 ** earlierFailures, 5 * MINUTE);
}

/** Sets a mark for as long as the work runs, and takes it back however the work ends. */
export async function withMark<T>(mark: () => void, unmark: () => void, work: () => Promise<T>): Promise<T> {
  mark();
  try {
    return await work();
  } finally {
    unmark();
  }
}

/** Rejects when the promise has not settled in time. The work behind it is not stopped. */
export function withTimeLimit<T>(promise: Promise<T>, ms: number): Promise<T> {
  let timer: ReturnType<typeof setTimeout>;
  const limit = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error(`Timed out after ${ms} ms`)), ms);
  });
  return Promise.race([promise, limit]).finally(() => clearTimeout(timer));
}

/** Waits for all, and gives the results of those that succeeded, in order. */
export async function settled<T>(promises: readonly Promise<T>[]): Promise<T[]> {
  const outcomes = await Promise.allSettled(promises);
  return outcomes.filter((outcome) => outcome.status === 'fulfilled').map(({value}) => value);
}

/** Does the work for each item, for at most `atOnce` of them at the same time, and gives the results in order. */
export async function fewAtOnce<T, Result>(
  items: readonly T[],
  atOnce: number,
  work: (item: T) => Promise<Result>,
): Promise<Result[]> {
  const results: Result[] = [];
  for (const some of chunk(items, atOnce)) {
    results.push(...(await Promise.all(some.map(work))));
  }
  return results;
}

export function delay(ms: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, ms));
}

/** Begins the work anew after each failure, for as long as it takes. */
export async function untilItSucceeds<T>(work: () => Promise<T>, pauseMs = 5000): Promise<T> {
  for (;;) {
    try {
      return await work();
    } catch {
      await delay(pauseMs);
    }
  }
}
