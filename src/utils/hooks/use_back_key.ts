import {useEffect, useEffectEvent} from 'react';

import {type BackListener, onBack} from '@/platform/back_button';

/** `take` answers whether it has taken the key. Whoever was mounted or became active last is asked first. */
export function useBackKey(take: BackListener, isActive = true): void {
  const takeLatest = useEffectEvent(take);
  useEffect(() => {
    const subscription = isActive ? onBack((isEscape) => takeLatest(isEscape)) : undefined;
    return () => subscription?.remove();
  }, [isActive]);
}
