import {SYSTEM_IDENTIFIERS} from '@/constants/database';
import {isTeamScreen} from '@/constants/screens';
import type {PrepareOption} from '@/database/operator/base';
import type {ServerDataOperator} from '@/database/operator/server';
import {getMyChannel} from '@/database/queries/channel';
import {getTeamHistory} from '@/database/queries/system';
import {getTeamChannelHistory} from '@/database/queries/team_history';
import type {Model} from '@/database/records/model';
import {isStorageFull} from '@/utils/database_errors';
import {unique} from '@/utils/lists';

import {type Changes, storeChanges} from './batch';
import {prepareCommonSystemValues} from './system';

const HISTORY_LENGTH = 5;

/**
 * Makes a channel or a screen of the team the place where the user is; with an empty id, the team alone. The `others`
 * are changes of the same moment. A full device keeps only the place, and only in memory, so that stored data stays
 * readable.
 */
export async function storePlace(
  operator: ServerDataOperator,
  {teamId, id}: {teamId: string; id: string},
  others: Changes,
  batchName: string,
): Promise<void> {
  const preparePlace = () =>
    prepareCommonSystemValues(operator, {currentTeamId: teamId, currentChannelId: isTeamScreen(id) ? '' : id});
  const changes = [
    preparePlace(),
    addTeamToTeamHistory(operator, teamId, {prepareRecordsOnly: true}),
    id ? addChannelToTeamHistory(operator, teamId, id, {prepareRecordsOnly: true}) : undefined,
    ...others,
  ];
  try {
    await storeChanges(operator, changes, batchName);
  } catch (error) {
    if (!isStorageFull(error)) {
      throw error;
    }
    await operator.database.hold(await preparePlace());
  }
}

/** With an id that is neither a joined channel nor a screen of the team, the history starts anew. */
export async function addChannelToTeamHistory(
  operator: ServerDataOperator,
  teamId: string,
  channelId: string,
  {prepareRecordsOnly}: PrepareOption,
): Promise<Model[]> {
  const {database} = operator;
  const isKnown = isTeamScreen(channelId) || (await getMyChannel(database, channelId));
  const earlier = isKnown ? await getTeamChannelHistory(database, teamId) : [];
  if (earlier[0] === channelId) {
    return [];
  }
  const history = unique([channelId, ...earlier]).slice(0, HISTORY_LENGTH);
  return storeChannelHistory(operator, teamId, history, {prepareRecordsOnly});
}

export async function removeChannelFromTeamHistory(
  operator: ServerDataOperator,
  teamId: string,
  channelId: string,
  {prepareRecordsOnly}: PrepareOption,
): Promise<Model[]> {
  const history = await getTeamChannelHistory(operator.database, teamId);
  return history.includes(channelId)
    ? storeChannelHistory(operator, teamId, without(history, channelId), {prepareRecordsOnly})
    : [];
}

export async function addTeamToTeamHistory(
  operator: ServerDataOperator,
  teamId: string,
  {prepareRecordsOnly}: PrepareOption,
) {
  const history = await getTeamHistory(operator.database);
  return history[0] === teamId ? [] : patchTeamHistory(operator, unique([teamId, ...history]), {prepareRecordsOnly});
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

function patchTeamHistory(operator: ServerDataOperator, teamIds: string[], {prepareRecordsOnly}: PrepareOption) {
  return operator.handleSystem({systems: [{id: SYSTEM_IDENTIFIERS.TEAM_HISTORY, value: teamIds}], prepareRecordsOnly});
}
