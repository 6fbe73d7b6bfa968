import {useEffect, useEffectEvent} from 'react';

import {onBack} from '@/platform/back_button';

/**
 * Takes the back key, and in a browser Escape. The view that was mounted or became active last gets it first, and the
 * next one only if `take` answers false.
 */
export function useBackKey(take: (isEscape?: boolean) => boolean | void, isActive = true): void {
  const takeLatest = useEffectEvent(take);
  useEffect(() => {
    const subscription = isActive ? onBack((isEscape) => takeLatest(isEscape) !== false) : undefined;
    return () => subscription?.remove();
  }, [isActive]);
}
