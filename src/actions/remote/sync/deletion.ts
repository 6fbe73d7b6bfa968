import {type ActionResult, localAction} from '@/actions/frame';
import {prepareDeleteChannels} from '@/actions/local/channel_deletion';
import {prepareDeleteTeam} from '@/actions/local/team';
import {collectModels} from '@/database/operator/models';
import {getCurrentChannel, queryAllChannels, queryChannelsById} from '@/database/queries/channel';
import {canViewArchivedChannels} from '@/database/queries/config';
import {getArchivedChannelIdsWithScheduledPosts} from '@/database/queries/scheduled_post';
import {queryMyTeams, queryTeamsById} from '@/database/queries/team';
import type {Database} from '@/database/records/database';
import type {Model} from '@/database/records/model';

import {type ChannelData, isTeamMember, type TeamData} from './data';

export type StoredIds = {teamIds: string[]; channelIds: string[]};

type Comparison = {
  /** What was stored before the requests. What the user joined later is missing from the answers, but must stay. */
  storedBefore: StoredIds;
  teamData: TeamData;
  /** The channels of all teams together. */
  chData: ChannelData;
  /** The teams whose channels could not be fetched. */
  failedTeamIds: string[];
};

export async function getStoredIds(database: Database): Promise<StoredIds> {
  const [teamIds, channelIds] = await Promise.all([
    queryMyTeams(database).fetchIds(),
    queryAllChannels(database).fetchIds(),
  ]);
  return {teamIds, channelIds};
}

/** A synchronisation fetches no archived channels, but the one that the user is reading stays. */
export async function getOpenArchivedChannelId(database: Database): Promise<string | undefined> {
  const channel = await getCurrentChannel(database);
  return channel?.deleteAt && (await canViewArchivedChannels(database)) ? channel.id : undefined;
}

/** Deletes the teams and channels that the server no longer lists for the user. An empty answer deletes nothing. */
export function processEntryModelsForDeletion(serverUrl: string, comparison: Comparison): Promise<ActionResult> {
  return localAction('processEntryModelsForDeletion', serverUrl, async ({database, operator}) => {
    const models = await prepareEntryModelsForDeletion(serverUrl, database, comparison);
    await operator.batchRecords(models, 'processEntryModelsForDeletion');
    return {};
  });
}

async function prepareEntryModelsForDeletion(
  serverUrl: string,
  database: Database,
  comparison: Comparison,
): Promise<Model[]> {
  const leftTeamIds = getLeftTeamIds(comparison);
  const teams = await queryTeamsById(database, leftTeamIds).fetch();
  const unlisted = await getUnlistedChannels(database, comparison);
  const sparedTeamIds = new Set([...leftTeamIds, ...comparison.failedTeamIds]);
  const channels = unlisted.filter(({teamId}) => !sparedTeamIds.has(teamId));
  return collectModels(database, [
    ...teams.map((team) => prepareDeleteTeam(serverUrl, team)),
    prepareDeleteChannels(serverUrl, channels),
  ]);
}

function getLeftTeamIds({storedBefore, teamData: {teams, memberships}}: Comparison) {
  return teams.length && memberships.length ? storedBefore.teamIds.filter((id) => !isTeamMember(memberships, id)) : [];
}

async function getUnlistedChannels(database: Database, {storedBefore, chData: {channels, memberships}}: Comparison) {
  if (!channels.length || !memberships.length) {
    return [];
  }
  const keptIds = new Set([
    ...channels.map(({id}) => id),
    await getOpenArchivedChannelId(database),
    ...(await getArchivedChannelIdsWithScheduledPosts(database)),
  ]);
  const unlistedIds = storedBefore.channelIds.filter((id) => !keptIds.has(id));
  return queryChannelsById(database, unlistedIds).fetch();
}
