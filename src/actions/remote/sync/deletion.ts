import {type ActionResult, localAction, orThrow} from '@/actions/frame';
import {prepareDeleteChannels} from '@/actions/local/channel_deletion';
import {removeUserFromTeam} from '@/actions/local/team';
import {handleKickFromChannel} from '@/actions/remote/channel_join';
import {handleKickFromTeam} from '@/actions/remote/team_switch';
import {queryAllChannels, queryChannelsById} from '@/database/queries/channel';
import {canViewArchivedChannels} from '@/database/queries/config';
import {queryPostsById} from '@/database/queries/post';
import {getArchivedChannelIdsWithScheduledPosts} from '@/database/queries/scheduled_post';
import {getCurrentChannelId} from '@/database/queries/system';
import {queryMyTeams} from '@/database/queries/team';
import type {Database} from '@/database/records/database';
import {getOpenThreadIds} from '@/managers/reading';

import {type ChannelData, joinedTeams, type TeamData} from './data';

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

/**
 * The archived channels that the user is reading, or a thread of them. They stay, though a synchronisation fetches
 * none.
 */
export async function getOpenArchivedChannelIds(database: Database): Promise<string[]> {
  if (!(await canViewArchivedChannels(database))) {
    return [];
  }
  const roots = await queryPostsById(database, getOpenThreadIds()).fetch();
  const openIds = [await getCurrentChannelId(database), ...roots.map(({channelId}) => channelId)];
  const channels = await queryChannelsById(database, openIds).fetch();
  return channels.filter(({deleteAt}) => deleteAt > 0).map(({id}) => id);
}

/** Deletes the teams and channels that the server no longer lists for the user. An empty channel list deletes none. */
export function processEntryModelsForDeletion(serverUrl: string, comparison: Comparison): Promise<ActionResult> {
  return localAction('processEntryModelsForDeletion', serverUrl, async ({database, operator}) => {
    for (const id of getLeftTeamIds(comparison)) {
      await handleKickFromTeam(serverUrl, id);
      orThrow(await removeUserFromTeam(serverUrl, id));
    }
    const unlisted = await getUnlistedChannels(database, comparison);
    const channels = unlisted.filter(({teamId}) => !comparison.failedTeamIds.includes(teamId));
    const openId = await getCurrentChannelId(database);
    // The open one comes last, since its loss leads to another channel.
    channels.sort((one, other) => Number(one.id === openId) - Number(other.id === openId));
    for (const channel of channels) {
      const remove = async () =>
        operator.batchRecords(await prepareDeleteChannels(serverUrl, [channel]), 'processEntryModelsForDeletion');
      await handleKickFromChannel(serverUrl, channel.id, {remove});
    }
    return {};
  });
}

function getLeftTeamIds({storedBefore, teamData}: Comparison) {
  const joinedIds = new Set(joinedTeams(teamData).map(({id}) => id));
  return storedBefore.teamIds.filter((id) => !joinedIds.has(id));
}

async function getUnlistedChannels(database: Database, {storedBefore, chData: {channels, memberships}}: Comparison) {
  if (!channels.length || !memberships.length) {
    return [];
  }
  const keptIds = new Set([
    ...channels.map(({id}) => id),
    ...(await getOpenArchivedChannelIds(database)),
    ...(await getArchivedChannelIdsWithScheduledPosts(database)),
  ]);
  const unlistedIds = storedBefore.channelIds.filter((id) => !keptIds.has(id));
  return queryChannelsById(database, unlistedIds).fetch();
}
