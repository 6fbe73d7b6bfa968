import {useRef, useState} from 'react';

import {startDetached} from '@/utils/detached';

import {useLatestCallback} from './use_latest_callback';

/** Drops every call until the running one has settled. */
export function useOneAtATime<Args extends unknown[]>(
  action: (...args: Args) => Promise<unknown>,
): [run: (...args: Args) => void, isRunning: boolean] {
  const [isRunning, setIsRunning] = useState(false);
  // The state alone is too slow: the user can press twice before the next drawing.
  const isTaken = useRef(false);

  async function runAlone(args: Args) {
    isTaken.current = true;
    setIsRunning(true);
    try {
      await action(...args);
    } finally {
      isTaken.current = false;
      setIsRunning(false);
    }
  }

  const run = useLatestCallback((...args: Args) => {
    if (!isTaken.current) {
      startDetached(runAlone(args), 'An action');
    }
  });
  return [run, isRunning];
}
