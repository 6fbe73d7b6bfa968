import type {Timer} from '@/platform/types';

import {startTimer} from './long_timer';

const waiting = new Set<{dueAt: number; end(): void}>();

/** A timer that `runOverdueTimers` or its own `end` can bring to its end, for when ordinary timers stand still. */
export function startWatchedTimer(ms: number, run: () => void): Timer & {end: () => void} {
  const timer = startTimer(ms, end);
  const entry = {dueAt: Date.now() + ms, end};
  waiting.add(entry);

  function cancel() {
    timer.cancel();
    return waiting.delete(entry);
  }
  function end() {
    if (cancel()) {
      run();
    }
  }
  return {cancel, end};
}

/** What was due in the background must have happened before anybody hears that the app is back. */
export function runOverdueTimers(): void {
  for (const entry of waiting) {
    if (entry.dueAt <= Date.now()) {
      entry.end();
    }
  }
}
