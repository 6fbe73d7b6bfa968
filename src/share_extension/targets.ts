import {combineLatest, map, type Observable, of, switchMap} from 'rxjs';

import {findServerDatabase} from '@/database/manager/open_databases';
import type {ServersModel} from '@/database/models/app/servers';
import {queryAllChannels, queryMyChannelsOf} from '@/database/queries/channel';
import {observeCount} from '@/database/queries/count';
import {observeAllActiveServers} from '@/database/queries/servers';
import {queryJoinedTeams} from '@/database/queries/team';
import {oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import type {Server} from '@/database/server_context';

/** A server that the user is signed in to. */
export type Target = Server & {
  /** It forbids to keep anything on the device, and so to share from there. */
  isClosed: boolean;
  /** Whether the user is in a channel of a team. */
  hasChannels: boolean;
};

/** The server used last comes first. */
export function observeTargets(): Observable<Target[]> {
  return observeAllActiveServers().pipe(
    switchMap((servers) => {
      const targets = servers.flatMap(observeTarget);
      return targets.length > 0 ? combineLatest(targets) : of([]);
    }),
  );
}

function observeTarget({url, displayName, persistenceFlag}: ServersModel): Observable<Target>[] {
  const database = findServerDatabase(url);
  if (!database) {
    return [];
  }
  const server = {serverUrl: url, displayName, database, isClosed: persistenceFlag === 'zero-persistence'};
  return [observeHasChannels(database).pipe(map((hasChannels) => ({...server, hasChannels})))];
}

function observeHasChannels(database: Database): Observable<boolean> {
  return queryJoinedTeams(database)
    .observe()
    .pipe(
      map((teams) => queryAllChannels(database).where({deleteAt: 0, teamId: oneOf(teams.map(({id}) => id))})),
      switchMap((channels) => observeCount(queryMyChannelsOf(database, channels))),
      map((count) => count > 0),
    );
}
