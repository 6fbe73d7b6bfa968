import {useEffect} from 'react';

import {getCurrentThreadId, setCurrentThreadId} from '@/managers/reading';

/** Notes the thread that the user looks at: it is brought up to date first, and no notice tells of its replies. */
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
