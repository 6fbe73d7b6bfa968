import {useEffect, useState} from 'react';

import {loadEarlierThreads, syncTeamThreads} from '@/actions/remote/thread_sync';
import {General} from '@/constants/general';
import {useServerUrl} from '@/database/server_context';
import {tellingFailure} from '@/managers/snack_bar';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

import type {ThreadsTab} from './queries';

/** Fetches a team's threads: once when all are first shown, again on request, and older ones page by page. */
export function useThreadLoading(teamId: string, tab: ThreadsTab) {
  const serverUrl = useServerUrl();
  const [hasSynced, setHasSynced] = useState(false);
  const [hasFailed, setHasFailed] = useState(false);
  const [isAtEnd, setIsAtEnd] = useState(false);

  const [sync] = useOneAtATime(async () => {
    setHasFailed('error' in (await syncTeamThreads(serverUrl, teamId)));
    setHasSynced(true);
  });
  const isSyncing = tab === 'all' && !hasSynced;
  useEffect(() => {
    if (isSyncing) {
      sync();
    }
  }, [isSyncing, sync]);

  const [refresh, isRefreshing] = useOneAtATime(async () => {
    setHasFailed('error' in (await tellingFailure(syncTeamThreads(serverUrl, teamId, {refresh: true}))));
  });

  const [loadBefore, isLoadingEarlier] = useOneAtATime(async (threadId: string) => {
    const page = await loadEarlierThreads(serverUrl, teamId, threadId);
    if (!('error' in page)) {
      setIsAtEnd(page.threads.length < General.CRT_CHUNK_SIZE);
    }
  });

  return {isSyncing, hasFailed, refresh, isRefreshing, loadBefore, isLoadingEarlier, isAtEnd};
}
