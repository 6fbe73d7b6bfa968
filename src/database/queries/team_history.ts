// Where the user was last, the most recent first: in which teams, and within a team in which channels or team-wide screens.
import {distinctUntilChanged, map, type Observable} from 'rxjs';

import {QX_TABLES} from '@/constants/database';
import type {Database} from '@/database/records/database';

import {getDefaultChannelForTeam} from './channel';
import {findOrNothing} from './find';
import {getTeamHistory} from './system';
import {getDefaultTeamId} from './team';

const {TEAM_CHANNEL_HISTORY} = QX_TABLES.SERVER;

export async function getTeamChannelHistory(database: Database, teamId: string): Promise<readonly string[]> {
  return (await findOrNothing(database, TEAM_CHANNEL_HISTORY, teamId))?.channelIds ?? [];
}

export function observeTeamLastChannelId(database: Database, teamId: string): Observable<string | undefined> {
  return database
    .table(TEAM_CHANNEL_HISTORY)
    .where({id: teamId})
    .observeFirst()
    .pipe(
      map((history) => history?.channelIds.at(0)),
      distinctUntilChanged(),
    );
}

/** The history's entry at that position, else the team's default channel, else the empty text. */
export async function getNthLastChannelFromTeam(database: Database, teamId: string, position = 0, skippedId?: string) {
  const entry = (await getTeamChannelHistory(database, teamId)).at(position);
  return entry ?? (await getDefaultChannelForTeam(database, teamId, skippedId))?.id ?? '';
}

export async function getLastTeam(database: Database, excludedId?: string): Promise<string | undefined> {
  return (await getTeamHistory(database)).at(0) ?? getDefaultTeamId(database, excludedId);
}
