import {useEffect, useRef, type DependencyList, type EffectCallback} from 'react';

/** Runs the effect when a dependency changes, never when the view first shows. */
export function useDidUpdate(effect: EffectCallback, dependencies: DependencyList): void {
  const hasShown = useRef(false);
  useEffect(() => {
    if (hasShown.current) {
      return effect();
    }
    hasShown.current = true;
    return undefined;
    // oxlint-disable-next-line react-hooks/exhaustive-deps
  }, dependencies);
}
