import {type ActionResult, modelsOf, remoteAction} from '@/actions/frame';
import {resolveAndFlattenModels} from '@/actions/local/batch';
import {storeCategories} from '@/actions/local/category';
import {membershipsOf, storeAllMyChannels, storeMyChannelsForTeam} from '@/actions/local/channel_store';
import type {Client} from '@/client/rest';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {General} from '@/constants/general';
import {getChannelById} from '@/database/queries/channel';
import {getCurrentUserId} from '@/database/queries/system';
import type {RawCategory} from '@/types/category';
import type {ChannelStats, RawChannel, RawChannelMembership} from '@/types/channel';
import type {RawUser} from '@/types/user';
import {isDMorGM} from '@/utils/channel';
import {unique} from '@/utils/lists';
import {logError} from '@/utils/log';
import {whileTeamLoads} from '@/utils/team_loading';

import {fetchCategories} from './category';

export type MyChannels = {channels: RawChannel[]; memberships: RawChannelMembership[]};
export type MyChannelsWithCategories = MyChannels & {categories: RawCategory[]};

/** Stored channels that the answer lacks stay: removing them is up to the caller. */
export function fetchMyChannelsForTeam(
  serverUrl: string,
  teamId: string,
  includeDeleted = true,
  since = 0,
  fetchOnly = false,
  excludeDirect = false,
  isCRTEnabled?: boolean,
  groupLabel?: RequestGroupLabel,
): Promise<ActionResult<MyChannelsWithCategories & {teamId: string}>> {
  const load = () =>
    remoteAction('fetchMyChannelsForTeam', serverUrl, async ({client, operator}) => {
      const [allChannels, allMemberships, categories] = await Promise.all([
        client.getMyChannels(teamId, includeDeleted, since, groupLabel),
        client.getMyChannelMembers(teamId, groupLabel),
        fetchCategoriesOfTeams(serverUrl, [teamId], groupLabel),
      ]);
      const channels = allChannels.filter((channel) => !(excludeDirect && isDMorGM(channel)));
      const memberships = membershipsOf(channels, allMemberships);
      if (!fetchOnly) {
        const changes = [
          storeMyChannelsForTeam(serverUrl, channels, memberships, true, isCRTEnabled).then(modelsOf),
          storeCategories(serverUrl, categories, true, true).then(modelsOf),
        ];
        await resolveAndFlattenModels(operator, changes, 'fetchMyChannelsForTeam');
      }
      return {channels, memberships, categories, teamId};
    });
  return fetchOnly ? load() : whileTeamLoads(serverUrl, load);
}

export function fetchAllMyChannelsForAllTeams(
  serverUrl: string,
  since: number,
  isCRTEnabled?: boolean,
  fetchOnly = false,
  groupLabel?: RequestGroupLabel,
): Promise<ActionResult<MyChannelsWithCategories>> {
  const load = () =>
    remoteAction('fetchAllMyChannelsForAllTeams', serverUrl, async ({client, operator}) => {
      const [channels, memberships] = await Promise.all([
        client.getAllChannelsFromAllTeams(since, since > 0, groupLabel),
        fetchAllMyMemberships(client, groupLabel),
      ]);
      const teamIds = unique(channels.map((channel) => channel.team_id)).filter(Boolean);
      const categories = await fetchCategoriesOfTeams(serverUrl, teamIds, groupLabel);
      if (!fetchOnly) {
        const changes = [
          storeAllMyChannels(serverUrl, channels, memberships, isCRTEnabled, true).then(modelsOf),
          storeCategories(serverUrl, categories, true, true).then(modelsOf),
        ];
        await resolveAndFlattenModels(operator, changes, 'fetchAllMyChannelsForAllTeams');
      }
      return {channels, memberships, categories};
    });
  return fetchOnly ? load() : whileTeamLoads(serverUrl, load);
}

/** One channel with the user's membership of it. */
export function fetchMyChannel(
  serverUrl: string,
  channelId: string,
  fetchOnly = false,
  groupLabel?: RequestGroupLabel,
): Promise<ActionResult<MyChannels>> {
  return remoteAction('fetchMyChannel', serverUrl, async ({client}) => {
    const [channel, membership] = await Promise.all([
      client.getChannel(channelId, groupLabel),
      client.getChannelMember(channelId, 'me', groupLabel),
    ]);
    if (!fetchOnly) {
      await storeMyChannelsForTeam(serverUrl, [channel], [membership]);
    }
    return {channels: [channel], memberships: [membership]};
  });
}

/** Stores nothing. */
export function fetchChannelById(serverUrl: string, channelId: string): Promise<ActionResult<{channel: RawChannel}>> {
  return remoteAction(
    'fetchChannelById',
    serverUrl,
    async ({client}) => ({channel: await client.getChannel(channelId)}),
    {logoutCheck: 'off'},
  );
}

/** Also finds an archived one. */
export function fetchChannelByName(
  serverUrl: string,
  teamId: string,
  name: string,
  fetchOnly = false,
): Promise<ActionResult<{channel: RawChannel}>> {
  return remoteAction('fetchChannelByName', serverUrl, async ({client, operator}) => {
    const channel = await client.getChannelByName(teamId, name, true);
    if (!fetchOnly) {
      await operator.handleChannel({channels: [channel], prepareRecordsOnly: false});
    }
    return {channel};
  });
}

export function fetchChannelStats(
  serverUrl: string,
  channelId: string,
  fetchOnly = false,
  groupLabel?: RequestGroupLabel,
): Promise<ActionResult<{stats: ChannelStats}>> {
  return remoteAction('fetchChannelStats', serverUrl, async ({client, database, operator}) => {
    const stats = await client.getChannelStats(channelId, groupLabel);
    if (!fetchOnly && (await getChannelById(database, channelId))) {
      const {member_count, guest_count, pinnedpost_count, files_count} = stats;
      const info = {id: channelId, member_count, guest_count, pinned_post_count: pinnedpost_count, files_count};
      await operator.handleChannelInfo({channelInfos: [info], prepareRecordsOnly: false});
    }
    return {stats};
  });
}

/** Gives no user when the channel is not stored, or has no creator. */
export function fetchChannelCreator(
  serverUrl: string,
  channelId: string,
  fetchOnly = false,
): Promise<ActionResult<{user?: RawUser}>> {
  return remoteAction('fetchChannelCreator', serverUrl, async ({client, database, operator}) => {
    const [myId, channel] = await Promise.all([getCurrentUserId(database), getChannelById(database, channelId)]);
    if (!channel?.creatorId) {
      return {};
    }
    const user = await client.getUser(channel.creatorId);
    if (!fetchOnly) {
      // A record without `scheme_admin` would take that mark from a stored membership.
      const isStoredMember = (await channel.members.where({userId: user.id}).fetchCount()) > 0;
      const channelMemberships = [{channel_id: channelId, user_id: user.id}];
      const changes = [
        user.id === myId ? undefined : operator.handleUsers({users: [user], prepareRecordsOnly: true}),
        isStoredMember ? undefined : operator.handleChannelMembership({channelMemberships, prepareRecordsOnly: true}),
      ];
      await resolveAndFlattenModels(operator, changes, 'fetchChannelCreator');
    }
    return {user};
  });
}

/** A team whose categories cannot be fetched adds none: its channels are worth having without them. */
async function fetchCategoriesOfTeams(serverUrl: string, teamIds: string[], groupLabel?: RequestGroupLabel) {
  const results = await Promise.all(teamIds.map((id) => fetchCategories(serverUrl, id, false, true, groupLabel)));
  return results.flatMap((result) => ('error' in result ? [] : result.categories));
}

/** Page by page, up to the first one that is short or fails. */
async function fetchAllMyMemberships(
  client: Client,
  groupLabel?: RequestGroupLabel,
  page = 0,
): Promise<RawChannelMembership[]> {
  const pageSize = General.CHANNEL_MEMBERS_CHUNK_SIZE;
  try {
    const memberships = await client.getAllMyChannelMembersFromAllTeams(page, pageSize, groupLabel);
    const later = memberships.length < pageSize ? [] : await fetchAllMyMemberships(client, groupLabel, page + 1);
    return [...memberships, ...later];
  } catch (error) {
    logError(`fetchAllMyChannelsForAllTeams error: Failed to fetch memberships for page ${page} `, error);
    return [];
  }
}
