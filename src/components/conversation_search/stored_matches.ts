import {combineLatest, map, type Observable, type ObservedValueOf, of, switchMap} from 'rxjs';

import {queryMyRecentChannels} from '@/database/queries/channel';
import {removeChannelsFromArchivedTeams} from '@/database/queries/channel_list';
import {
  observeArchiveChannelsByTerm,
  observeDirectChannelsByTerm,
  observeJoinedChannelsByTerm,
  observeNotDirectChannelsByTerm,
  retrieveChannels,
} from '@/database/queries/channel_search';
import {observeIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {queryJoinedTeams} from '@/database/queries/team';
import type {Database} from '@/database/records/database';

/** The maximum number of matches of each kind. Once there are this many, weaker ones are not looked for. */
export const MAX_RESULTS = 20;

export type StoredMatches = ObservedValueOf<ReturnType<typeof observeStoredMatches>>;

export function observeStoredMatches(database: Database, term: string) {
  return combineLatest({
    ...channelMatches(database, term),
    term: of(term),
    usersMatchStart: observeNotDirectChannelsByTerm(database, term, MAX_RESULTS, {matchStart: true}),
    usersMatch: observeNotDirectChannelsByTerm(database, term, MAX_RESULTS),
    teamIds: observeJoinedTeamIds(database),
    isCRTEnabled: observeIsCRTEnabled(database),
  });
}

/** The conversations that the user is in. */
export function channelMatches(database: Database, term: string) {
  const channels = (matchStart: boolean) =>
    observeLastViewedFirst(
      database,
      combineLatest([
        observeJoinedChannelsByTerm(database, term, MAX_RESULTS, {matchStart}),
        observeDirectChannelsByTerm(database, term, MAX_RESULTS, {matchStart}),
      ]).pipe(map((rows) => rows.flat())),
    );
  return {
    channelsMatchStart: channels(true),
    channelsMatch: channels(false),
    archivedChannels: observeArchiveChannelsByTerm(database, term, MAX_RESULTS).pipe(
      switchMap((rows) => retrieveChannels(database, rows)),
    ),
  };
}

export function observeRecentChannels(database: Database) {
  return observeLastViewedFirst(database, queryMyRecentChannels(database, MAX_RESULTS).observe(['lastViewedAt']));
}

export function observeJoinedTeamIds(database: Database): Observable<ReadonlySet<string>> {
  return queryJoinedTeams(database)
    .observe()
    .pipe(map((teams) => new Set(teams.map(({id}) => id))));
}

function observeLastViewedFirst(database: Database, memberships: Observable<Array<{id: string}>>) {
  return combineLatest([
    memberships.pipe(switchMap((rows) => retrieveChannels(database, rows, {byLastViewedAt: true}))),
    observeJoinedTeamIds(database),
  ]).pipe(map(([channels, teamIds]) => removeChannelsFromArchivedTeams(channels, teamIds)));
}
