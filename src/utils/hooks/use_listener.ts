import {useEffect, useEffectEvent} from 'react';

import type {Listen} from '@/platform/signal';

/** Listens while the view is there, always with the listener given last. */
export function useListener<Args extends unknown[]>(listen: Listen<Args>, listener: (...args: Args) => void) {
  const tell = useEffectEvent(listener);
  useEffect(() => {
    const subscription = listen((...args) => tell(...args));
    return () => subscription.remove();
  }, [listen]);
}
