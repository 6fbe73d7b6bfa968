import {useEffect} from 'react';

import {getCurrentThreadId, setCurrentThreadId} from '@/managers/reading';

/**
 * Notes which thread the user is looking at. It is updated first, and its replies cause no notifications. Under other
 * screens it stays the current one, until another thread opens above it.
 */
export function useCurrentThread(rootId: string, isOnTop: boolean): void {
  useEffect(() => {
    if (isOnTop) {
      setCurrentThreadId(rootId);
    }
  }, [rootId, isOnTop]);
  useEffect(
    () => () => {
      if (getCurrentThreadId() === rootId) {
        setCurrentThreadId('');
      }
    },
    [rootId],
  );
}
