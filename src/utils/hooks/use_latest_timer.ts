import {useEffect, useState} from 'react';

export type LatestTimer = {start: (ms: number, run: () => void) => void; cancel: () => void};

/** One timer: a newer start replaces the older, and it is cleared when the view goes. */
export function useLatestTimer(): LatestTimer {
  const [timer] = useState(createLatestTimer);
  useEffect(() => timer.cancel, [timer]);
  return timer;
}

function createLatestTimer(): LatestTimer {
  let pending: ReturnType<typeof setTimeout> | undefined;
  return {
    start(ms, run) {
      clearTimeout(pending);
      pending = setTimeout(run, ms);
    },
    cancel: () => clearTimeout(pending),
  };
}
