// Where the user was last, the most recent first: in which teams, and within a team in which channels or team-wide screens.
import {distinctUntilChanged, map, type Observable} from 'rxjs';

import {QX_TABLES} from '@/constants/database';
import {Screens} from '@/constants/screens';
import type {PrepareOption} from '@/database/operator/base';
import type {ServerDataOperator} from '@/database/operator/server';
import type {Database} from '@/database/records/database';
import type {Model} from '@/database/records/model';
import {unique} from '@/utils/lists';

import {getDefaultChannelForTeam, getMyChannel} from './channel';
import {findOrNothing} from './find';
import {getTeamHistory, patchTeamHistory} from './system';
import {getDefaultTeamId} from './team';

const {TEAM_CHANNEL_HISTORY} = QX_TABLES.SERVER;

const HISTORY_LENGTH = 5;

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

/** An id that is neither a joined channel nor the threads or drafts screen starts the history anew. */
export async function addChannelToTeamHistory(
  operator: ServerDataOperator,
  teamId: string,
  channelId: string,
  {prepareRecordsOnly}: PrepareOption,
): Promise<Model[]> {
  const {database} = operator;
  const isScreen = channelId === Screens.GLOBAL_THREADS || channelId === Screens.GLOBAL_DRAFTS;
  const isKnown = isScreen || (await getMyChannel(database, channelId));
  const earlier = isKnown ? await getTeamChannelHistory(database, teamId) : [];
  const history = unique([channelId, ...earlier]).slice(0, HISTORY_LENGTH);
  return storeChannelHistory(operator, teamId, history, {prepareRecordsOnly});
}

export async function removeChannelFromTeamHistory(
  operator: ServerDataOperator,
  teamId: string,
  channelId: string,
): Promise<Model[]> {
  const history = await getTeamChannelHistory(operator.database, teamId);
  return history.includes(channelId)
    ? storeChannelHistory(operator, teamId, without(history, channelId), {prepareRecordsOnly: false})
    : [];
}

export async function getLastTeam(database: Database, excludedId?: string): Promise<string | undefined> {
  return (await getTeamHistory(database)).at(0) ?? getDefaultTeamId(database, excludedId);
}

export async function addTeamToTeamHistory(
  operator: ServerDataOperator,
  teamId: string,
  {prepareRecordsOnly}: PrepareOption,
) {
  const history = await getTeamHistory(operator.database);
  return patchTeamHistory(operator, unique([teamId, ...history]), {prepareRecordsOnly});
}

export async function removeTeamFromTeamHistory(
  operator: ServerDataOperator,
  teamId: string,
  {prepareRecordsOnly}: PrepareOption,
): Promise<Model[]> {
  const history = await getTeamHistory(operator.database);
  return history.includes(teamId)
    ? patchTeamHistory(operator, without(history, teamId).slice(0, HISTORY_LENGTH), {prepareRecordsOnly})
    : [];
}

function storeChannelHistory(
  operator: ServerDataOperator,
  teamId: string,
  ids: string[],
  {prepareRecordsOnly}: PrepareOption,
) {
  return operator.handleTeamChannelHistory({
    teamChannelHistories: [{id: teamId, channel_ids: ids}],
    prepareRecordsOnly,
  });
}

function without(history: readonly string[], id: string): string[] {
  return unique(history).filter((entry) => entry !== id);
}
