import {combineLatest, firstValueFrom, map, type Observable, of, switchMap} from 'rxjs';

import {findServerDatabase} from '@/database/manager/open_databases';
import type {ServersModel} from '@/database/models/app/servers';
import {queryAllChannels, queryMyChannelsOf} from '@/database/queries/channel';
import {observeCount} from '@/database/queries/count';
import {observeAllActiveServers} from '@/database/queries/servers';
import {observeCurrentChannelId} from '@/database/queries/system';
import {queryJoinedTeams} from '@/database/queries/team';
import {oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import type {Server} from '@/database/server_context';

/** A server that the user is signed in to. */
export type Target = Server & {
  /** Whether the server forbids to keep data on the device. Then nothing can be shared to it. */
  isClosed: boolean;
  /** Whether the user is in a channel of a team. */
  hasChannels: boolean;
  /** The channel that is open there; empty if there is none. */
  currentChannelId: string;
};

/** `channelId` is empty until the user has chosen a channel. */
export type SharePlace = {serverUrl: string; channelId: string};

export function openPlaceOn({serverUrl, currentChannelId}: Target): SharePlace {
  return {serverUrl, channelId: currentChannelId};
}

/** Where a share begins: the server used last, of those where it can go at all. */
export async function findFirstPlace(): Promise<SharePlace | undefined> {
  const targets = await firstValueFrom(observeTargets());
  const target = targets.find(({isClosed, hasChannels}) => !isClosed && hasChannels);
  return target && openPlaceOn(target);
}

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
  const state = {hasChannels: observeHasChannels(database), currentChannelId: observeCurrentChannelId(database)};
  return [combineLatest(state).pipe(map((observed) => ({...server, ...observed})))];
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
