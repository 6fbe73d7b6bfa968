// Where the user was last, the most recent first: in which teams, and in which channels or screens of a team.
import type {Observable} from 'rxjs';

import {QX_TABLES} from '@/constants/database';
import {isTeamScreen, Screens} from '@/constants/screens';
import {oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import {select} from '@/utils/select';

import {getDefaultChannelForTeam, queryAllMyChannelsForTeam} from './channel';
import {getIsCRTEnabled} from './collapsed_threads';
import {findOrNothing} from './find';
import {getTeamHistory} from './system';
import {getDefaultTeamId, queryMyTeamsByIds} from './team';

const {TEAM_CHANNEL_HISTORY} = QX_TABLES.SERVER;

export async function getTeamChannelHistory(database: Database, teamId: string): Promise<readonly string[]> {
  return (await findOrNothing(database, TEAM_CHANNEL_HISTORY, teamId))?.channelIds ?? [];
}

export function observeTeamLastChannelId(database: Database, teamId: string): Observable<string | undefined> {
  return select(database.table(TEAM_CHANNEL_HISTORY).where({id: teamId}).observeFirst(), (history) =>
    history?.channelIds.at(0),
  );
}

/**
 * The entry at `position` among those that the user may still open, or else the team's default channel. The text is
 * empty if there is neither.
 */
export async function getNthLastChannelFromTeam(database: Database, teamId: string, position = 0, skippedId?: string) {
  const history = await getTeamChannelHistory(database, teamId);
  // A channel that was moved to another team would lead to that team.
  const joinedIds = await queryAllMyChannelsForTeam(database, teamId)
    .where({id: oneOf(history)})
    .fetchIds();
  const hasThreads = await getIsCRTEnabled(database);
  const isThere = (id: string) =>
    id === Screens.GLOBAL_THREADS ? hasThreads : joinedIds.includes(id) || isTeamScreen(id);
  const entry = history.filter((id) => id !== skippedId && isThere(id)).at(position);
  return entry ?? (await getDefaultChannelForTeam(database, teamId, skippedId))?.id ?? '';
}

/** The team that the user opened last, among those that they still belong to. */
export async function getLastTeam(database: Database, excludedId?: string): Promise<string | undefined> {
  const history = await getTeamHistory(database);
  const joinedIds = await queryMyTeamsByIds(database, history).fetchIds();
  const last = history.find((id) => id !== excludedId && joinedIds.includes(id));
  return last ?? getDefaultTeamId(database, excludedId);
}
