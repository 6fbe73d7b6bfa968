import {useEffect, useEffectEvent} from 'react';

import type {AppEvents} from '@/constants/events';
import {events} from '@/platform/events';

/** Listens to the app-wide emitter while the view is there, always with the listener given last. */
export function useAppEvent<Name extends keyof AppEvents>(name: Name, listener: (...args: AppEvents[Name]) => void) {
  const listen = useEffectEvent(listener);
  useEffect(() => {
    const subscription = events.on(name, (...args) => listen(...args));
    return () => subscription.remove();
  }, [name]);
}
