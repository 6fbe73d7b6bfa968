import {useEffect, useEffectEvent} from 'react';

import {onBack} from '@/platform/back_button';

/** `take` answers whether it has taken the key. Whoever was mounted or became active last is asked first. */
export function useBackKey(take: () => boolean, isActive = true): void {
  const takeLatest = useEffectEvent(take);
  useEffect(() => {
    const subscription = isActive ? onBack(() => takeLatest()) : undefined;
    return () => subscription?.remove();
  }, [isActive]);
}
