import {useCallback, useLayoutEffect, useRef} from 'react';

/** A function that stays the same and calls the latest `callback`. Do not call it while drawing. */
export function useLatestCallback<Args extends unknown[], Result>(
  callback: (...args: Args) => Result,
): (...args: Args) => Result {
  const latest = useRef(callback);
  useLayoutEffect(() => {
    latest.current = callback;
  });
  return useCallback((...args: Args) => latest.current(...args), []);
}
