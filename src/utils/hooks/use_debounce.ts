import {useMemo} from 'react';

import {useLatestCallback} from './use_latest_callback';
import {useLatestTimer, type LatestTimer} from './use_latest_timer';

type Debounced<Args extends unknown[]> = ((...args: Args) => void) & {cancel: () => void; flush: () => void};

/** Runs the handler with the last arguments after a pause. Once the view has gone, only `flush` runs a waiting call. */
export function useDebounce<Args extends unknown[]>(handler: (...args: Args) => void, ms: number): Debounced<Args> {
  const handle = useLatestCallback(handler);
  const timer = useLatestTimer();
  return useMemo(() => debounced(handle, ms, timer), [handle, ms, timer]);
}

function debounced<Args extends unknown[]>(handle: (...args: Args) => void, ms: number, timer: LatestTimer) {
  let waiting: Args | undefined;

  function call(...args: Args) {
    waiting = args;
    timer.start(ms, flush);
  }

  function cancel() {
    waiting = undefined;
    timer.cancel();
  }

  function flush() {
    const args = waiting;
    cancel();
    if (args) {
      handle(...args);
    }
  }

  return Object.assign(call, {cancel, flush});
}
