import {useEffect} from 'react';

import {remoteAction} from '@/actions/frame';
import {TACTORA_TABLES} from '@/constants/database';
import {SECOND} from '@/constants/durations';
import {PER_PAGE_DEFAULT} from '@/constants/headers';
import {useObserved} from '@/database/hooks';
import {getMyChannel} from '@/database/queries/channel';
import {getCurrentUserId} from '@/database/queries/system';
import {useServer} from '@/database/server_context';
import type {RawTactoraRun} from '@/types/tactora';
import {startDetached} from '@/utils/detached';
import {isRefusal} from '@/utils/errors';
import {pauseAfter} from '@/utils/promises';

import {beginToFollow, isFollowed, useFollowedChannels} from './followed';
import {fetchIsTactorasEnabled, observeIsTactorasEnabled} from './queries';
import {inTurn, storeRuns} from './storing';

/** How often the runs are fetched for somebody who is not in the channel, and so gets no events about them. */
const PAUSE_WITHOUT_EVENTS = 15 * SECOND;

/** Keeps the stored runs of a channel up to date while they are shown, also after the connection was lost. */
export function useFollowedRuns(channelId: string): void {
  const {serverUrl, database} = useServer();
  const isEnabled = useObserved(() => observeIsTactorasEnabled(database), [database]);
  const followed = useFollowedChannels(serverUrl);
  useEffect(() => {
    if (!isEnabled || !channelId || followed.has(channelId)) {
      return undefined;
    }
    let next: ReturnType<typeof setTimeout>;
    let hasEnded = false;
    async function fetch(failures: number, since?: number) {
      const result = await fetchTactoraRunsForChannel(serverUrl, channelId, since);
      if (hasEnded || isFollowed(serverUrl, channelId)) {
        return;
      }
      if (!('error' in result)) {
        next = setTimeout(() => start(0, result.newest), PAUSE_WITHOUT_EVENTS);
      } else if (!isRefusal(result.error)) {
        next = setTimeout(() => start(failures + 1, since), pauseAfter(failures));
      }
    }
    const start = (...run: Parameters<typeof fetch>) => startDetached(fetch(...run), 'Fetching the runs of a channel');
    start(0);
    return () => {
      hasEnded = true;
      clearTimeout(next);
    };
  }, [serverUrl, channelId, isEnabled, followed]);
}

/** Fetches what has changed in the channel's runs. From then on its members have them kept up to date by events. */
function fetchTactoraRunsForChannel(serverUrl: string, channelId: string, newestFetched = 0) {
  return inTurn(serverUrl, () =>
    remoteAction<{newest?: number}>('fetchTactoraRunsForChannel', serverUrl, async ({client, database}) => {
      if (isFollowed(serverUrl, channelId)) {
        return {};
      }
      const follow = beginToFollow(serverUrl, channelId);
      const membership = await getMyChannel(database, channelId);
      const since = (membership?.lastTactoraRunsFetchAt ?? newestFetched) + 1;
      const runs: RawTactoraRun[] = [];
      for (let page = 0, hasMore = true; hasMore; page++) {
        const answer = await client.fetchTactoraRuns({
          page,
          per_page: PER_PAGE_DEFAULT,
          channel_id: channelId,
          since,
        });
        runs.push(...answer.items);
        hasMore = answer.has_more && answer.items.length > 0;
      }
      await storeRuns(serverUrl, runs);
      const newest = Math.max(newestFetched, ...runs.map(({update_at}) => update_at));
      if (membership) {
        follow();
        if (newest > 0) {
          await membership.update((row) => {
            row.lastTactoraRunsFetchAt = newest;
          });
        }
      }
      return {newest};
    }),
  );
}

/** Fetches the user's open runs on a new device. The home needs them to know whether to offer the list of runs. */
export function fetchFirstRuns(serverUrl: string) {
  return inTurn(serverUrl, () =>
    remoteAction('fetchFirstRuns', serverUrl, async ({client, database}) => {
      const openRuns = database.table(TACTORA_TABLES.TACTORA_RUN).where({endAt: 0});
      if ((await fetchIsTactorasEnabled(database)) && (await openRuns.fetchCount()) === 0) {
        const {items} = await client.fetchTactoraRuns({
          per_page: PER_PAGE_DEFAULT,
          participant_id: await getCurrentUserId(database),
          statuses: ['InProgress'],
        });
        await storeRuns(serverUrl, items);
      }
      return {};
    }),
  );
}
