import {of, switchMap} from 'rxjs';

import type {SystemValues} from '@/database/queries/system_value';
import {queryTeamThreadsSync, queryThreadsInTeam} from '@/database/queries/thread';
import type {Database} from '@/database/records/database';
import {select} from '@/utils/select';

export type ThreadsTab = SystemValues['GLOBAL_THREADS_TAB'];

const FOLLOWED = {hasReplies: true, isFollowing: true};

/** "All" ends where the fetched pages end. An older stored thread would hide that others before it are missing. */
export function observeListedThreads(database: Database, teamId: string, tab: ThreadsTab) {
  const onlyUnreads = tab === 'unreads';
  const bound = onlyUnreads
    ? of(undefined)
    : select(queryTeamThreadsSync(database, teamId).observe(['earliest']), (rows) => rows.at(0)?.earliest);
  return bound.pipe(
    switchMap((earliest) =>
      queryThreadsInTeam(database, teamId, {...FOLLOWED, onlyUnreads, sort: true, earliest}).observe(),
    ),
  );
}

export function observeHasUnreads(database: Database, teamId: string) {
  const unread = queryThreadsInTeam(database, teamId, {...FOLLOWED, onlyUnreads: true});
  return select(unread.observe(), (threads) => threads.length > 0);
}
