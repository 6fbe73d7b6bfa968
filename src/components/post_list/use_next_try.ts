import {useEffect, useRef} from 'react';

import {useServerUrl} from '@/database/server_context';
import {observeReturn} from '@/managers/websocket/outage';
import {useLatestCallback} from '@/utils/hooks/use_latest_callback';
import {pauseAfter} from '@/utils/promises';

/**
 * Tries again after a failure: soon, after ever longer pauses while it goes on failing, and as soon as the server is in
 * reach again. Meant for what is on screen.
 */
export function useNextTry({hasFailed, isTrying}: {hasFailed: boolean; isTrying: boolean}, tryAgain: () => void): void {
  const serverUrl = useServerUrl();
  const failures = useRef(0);
  const next = useLatestCallback(tryAgain);

  useEffect(() => {
    if (!hasFailed) {
      failures.current = 0;
    }
    if (!hasFailed || isTrying) {
      return undefined;
    }
    const timer = setTimeout(next, pauseAfter(failures.current));
    const waiting = observeReturn(serverUrl).subscribe(next);
    failures.current += 1;
    return () => {
      clearTimeout(timer);
      waiting.unsubscribe();
    };
  }, [hasFailed, isTrying, next, serverUrl]);
}
