import {type ActionResult, type FetchOptions, orThrow, remoteAction} from '@/actions/frame';
import {storeChanges} from '@/actions/local/batch';
import {storeMyChannelsForTeam} from '@/actions/local/channel_store';
import {noteCounted} from '@/actions/local/counted_posts';
import {prepareOthers} from '@/actions/local/user';
import {isOvertaken} from '@/actions/turns';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {getChannelById} from '@/database/queries/channel';
import {preciseNow} from '@/platform/time';
import type {RawCategory} from '@/types/category';
import type {ChannelStats, RawChannel, RawChannelMembership} from '@/types/channel';
import type {RawUser} from '@/types/user';

import {fetchCategories} from './category';

type MyChannels = {channels: RawChannel[]; memberships: RawChannelMembership[]};
type MyChannelsWithCategories = MyChannels & {categories: RawCategory[]};

/** Leaves out archived channels, and stores nothing. When only the categories cannot be fetched, they are missing. */
export function fetchMyChannelsForTeam(
  serverUrl: string,
  teamId: string,
  {since = 0, groupLabel}: {since?: number; groupLabel?: RequestGroupLabel} = {},
): Promise<ActionResult<MyChannelsWithCategories>> {
  return remoteAction('fetchMyChannelsForTeam', serverUrl, async ({client}) => {
    const [channels, memberships, sidebar] = await Promise.all([
      client.getMyChannels(teamId, {lastDeleteAt: since, groupLabel}),
      client.getMyChannelMembers(teamId, groupLabel),
      fetchCategories(serverUrl, teamId, {fetchOnly: true, groupLabel}),
    ]);
    const categories = 'error' in sidebar ? [] : sidebar.categories;
    return {...inBoth(channels, memberships), categories};
  });
}

/** One channel with the user's membership of it. */
export function fetchMyChannel(
  serverUrl: string,
  channelId: string,
  {fetchOnly, groupLabel}: FetchOptions = {},
): Promise<ActionResult<MyChannels>> {
  return remoteAction('fetchMyChannel', serverUrl, async ({client}) => {
    const ask = async (): Promise<MyChannels> => {
      const askedAt = preciseNow();
      // One after the other: a message in between is unread, and its event tells whether it mentions the user.
      const membership = await client.getChannelMember(channelId, 'me', groupLabel);
      const channel = await client.getChannel(channelId, groupLabel);
      return isOvertaken(serverUrl, askedAt) ? ask() : {channels: [channel], memberships: [membership]};
    };
    const answer = await ask();
    if (!fetchOnly) {
      noteCounted(serverUrl, answer.channels);
      orThrow(
        await storeMyChannelsForTeam(serverUrl, answer.channels, answer.memberships, {prepareRecordsOnly: false}),
      );
    }
    return answer;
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

/** Also finds an archived one. Stores nothing. */
export function fetchChannelByName(
  serverUrl: string,
  teamId: string,
  name: string,
): Promise<ActionResult<{channel: RawChannel}>> {
  return remoteAction('fetchChannelByName', serverUrl, async ({client}) => ({
    channel: await client.getChannelByName(teamId, name, {includeDeleted: true}),
  }));
}

export function fetchChannelStats(
  serverUrl: string,
  channelId: string,
  groupLabel?: RequestGroupLabel,
): Promise<ActionResult<{stats: ChannelStats}>> {
  return remoteAction('fetchChannelStats', serverUrl, async ({client, database, operator}) => {
    const stats = await client.getChannelStats(channelId, groupLabel);
    if (await getChannelById(database, channelId)) {
      const {member_count, guest_count, pinnedpost_count, files_count} = stats;
      const info = {id: channelId, member_count, guest_count, pinned_post_count: pinnedpost_count, files_count};
      await operator.handleChannelInfo({channelInfos: [info], prepareRecordsOnly: false});
    }
    return {stats};
  });
}

/** Gives no user when the channel is not stored, or has no creator. */
export function fetchChannelCreator(serverUrl: string, channelId: string): Promise<ActionResult<{user?: RawUser}>> {
  return remoteAction('fetchChannelCreator', serverUrl, async ({client, database, operator}) => {
    const channel = await getChannelById(database, channelId);
    if (!channel?.creatorId) {
      return {};
    }
    const user = await client.getUser(channel.creatorId);
    const channelMemberships = [{channel_id: channelId, user_id: user.id}];
    const changes = [
      prepareOthers(operator, [user]),
      operator.handleChannelMembership({channelMemberships, prepareRecordsOnly: true}),
    ];
    await storeChanges(operator, changes, 'fetchChannelCreator');
    return {user};
  });
}

/** The two answers can be of different times: a channel that was joined or left in between is in one of them only. */
function inBoth(channels: RawChannel[], memberships: RawChannelMembership[]): MyChannels {
  const channelIds = new Set(channels.map(({id}) => id));
  const joinedIds = new Set(memberships.map((membership) => membership.channel_id));
  return {
    channels: channels.filter(({id}) => joinedIds.has(id)),
    memberships: memberships.filter((membership) => channelIds.has(membership.channel_id)),
  };
}
