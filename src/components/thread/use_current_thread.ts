import {useEffect} from 'react';

import {EphemeralStore} from '@/utils/ephemeral_store';

/** Notes the thread that the user looks at: it is brought up to date first, and no notice tells of its replies. */
export function useCurrentThread(rootId: string): void {
  useEffect(() => {
    EphemeralStore.setCurrentThreadId(rootId);
    return () => {
      if (EphemeralStore.getCurrentThreadId() === rootId) {
        EphemeralStore.setCurrentThreadId('');
      }
    };
  }, [rootId]);
}
