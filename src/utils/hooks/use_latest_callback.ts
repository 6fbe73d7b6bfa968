import {useCallback, useLayoutEffect, useRef} from 'react';

/** The same function at every drawing, which calls the one given last. Not for calls while drawing. */
export function useLatestCallback<Args extends unknown[], Result>(
  callback: (...args: Args) => Result,
): (...args: Args) => Result {
  const latest = useRef(callback);
  useLayoutEffect(() => {
    latest.current = callback;
  });
  return useCallback((...args: Args) => latest.current(...args), []);
}
