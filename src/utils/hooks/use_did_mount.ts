import {useEffect, useEffectEvent, type EffectCallback} from 'react';

/** Runs the effect once when the view first shows, and its clean-up when the view goes. */
export function useDidMount(effect: EffectCallback): void {
  const run = useEffectEvent(effect);
  useEffect(() => run(), []);
}
