import {useEffect} from 'react';

import {getCurrentThreadId, setCurrentThreadId} from '@/managers/reading';

/** Notes which thread the user is looking at. It is updated first, and its replies cause no notifications. */
export function useCurrentThread(rootId: string): void {
  useEffect(() => {
    setCurrentThreadId(rootId);
    return () => {
      if (getCurrentThreadId() === rootId) {
        setCurrentThreadId('');
      }
    };
  }, [rootId]);
}
