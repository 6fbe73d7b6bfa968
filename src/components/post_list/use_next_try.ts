import {useEffect, useRef} from 'react';

import {MINUTE, SECOND} from '@/constants/durations';
import {useServerUrl} from '@/database/server_context';
import {observeReturn} from '@/managers/websocket/outage';
import {useLatestCallback} from '@/utils/hooks/use_latest_callback';

const FIRST_PAUSE = 3 * SECOND;
const LONGEST_PAUSE = 5 * MINUTE;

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
    const timer = setTimeout(next, Math.min(FIRST_PAUSE * 2 ** failures.current, LONGEST_PAUSE));
    const waiting = observeReturn(serverUrl).subscribe(next);
    failures.current += 1;
    return () => {
      clearTimeout(timer);
      waiting.unsubscribe();
    };
  }, [hasFailed, isTrying, next, serverUrl]);
}
