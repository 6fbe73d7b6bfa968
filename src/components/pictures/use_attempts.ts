import {useEffect, useState} from 'react';

import {useServerUrl} from '@/database/server_context';
import {observeReturn} from '@/managers/websocket/outage';

/** Counts the attempts to load a picture. After a failure, the next one starts when the server is reachable again. */
export function useAttempts(): {attempt: number; noteFailure: () => void} {
  const serverUrl = useServerUrl();
  const [attempt, setAttempt] = useState(0);
  const [failedAttempt, setFailedAttempt] = useState<number>();
  const hasFailed = failedAttempt === attempt;

  useEffect(() => {
    const waiting = hasFailed ? observeReturn(serverUrl).subscribe(() => setAttempt((count) => count + 1)) : undefined;
    return () => waiting?.unsubscribe();
  }, [hasFailed, serverUrl]);

  return {attempt, noteFailure: () => setFailedAttempt(attempt)};
}

/** Remembers which pictures have failed, for a view that shows something else in their place. */
export function useFailedUris(): {hasFailed: (uri: string) => boolean; noteFailure: (uri: string) => void} {
  const {attempt, noteFailure} = useAttempts();
  const [failed, setFailed] = useState<{attempt: number; uris: readonly string[]}>({attempt, uris: []});
  const uris = failed.attempt === attempt ? failed.uris : [];
  return {
    hasFailed: (uri) => uris.includes(uri),
    noteFailure(uri) {
      noteFailure();
      setFailed({attempt, uris: [...uris, uri]});
    },
  };
}
