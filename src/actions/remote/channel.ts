import {type ActionResult, type FetchOptions, orThrow, remoteAction} from '@/actions/frame';
import {storeChanges} from '@/actions/local/batch';
import {storeMyChannelsForTeam} from '@/actions/local/channel_store';
import {noteCounted} from '@/actions/local/counted_posts';
import {prepareOthers} from '@/actions/local/user';
import {channelsWithEventsSince} from '@/actions/websocket/handler';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {getChannelById} from '@/database/queries/channel';
import {preciseNow} from '@/platform/time';
import type {RawCategory} from '@/types/category';
import type {ChannelStats, RawChannel, RawChannelMembership} from '@/types/channel';
import type {RawUser} from '@/types/user';

import {fetchCategories} from './category';

/** In a busy channel, there is always another event. */
const MOST_REPETITIONS = 3;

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
    return {channels, memberships: membershipsOf(channels, memberships), categories};
  });
}

/** One channel with the user's membership of it. */
export function fetchMyChannel(
  serverUrl: string,
  channelId: string,
  {fetchOnly, groupLabel}: FetchOptions = {},
): Promise<ActionResult<MyChannels>> {
  return remoteAction('fetchMyChannel', serverUrl, async ({client}) => {
    // An event that comes meanwhile may lie between the two answers, which would not fit together.
    const ask = async (triesLeft: number): Promise<[RawChannel, RawChannelMembership]> => {
      const askedAt = preciseNow();
      const answers = await Promise.all([
        client.getChannel(channelId, groupLabel),
        client.getChannelMember(channelId, 'me', groupLabel),
      ]);
      const isCrossed = channelsWithEventsSince(serverUrl, askedAt).includes(channelId);
      return isCrossed && triesLeft > 0 ? ask(triesLeft - 1) : answers;
    };
    const [channel, membership] = await ask(MOST_REPETITIONS);
    if (!fetchOnly) {
      noteCounted(serverUrl, [channel]);
      orThrow(await storeMyChannelsForTeam(serverUrl, [channel], [membership], {prepareRecordsOnly: false}));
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
    // A record without `scheme_admin` would take that mark from a stored membership.
    const isStoredMember = (await channel.members.where({userId: user.id}).fetchCount()) > 0;
    const channelMemberships = [{channel_id: channelId, user_id: user.id}];
    const changes = [
      prepareOthers(operator, [user]),
      isStoredMember ? undefined : operator.handleChannelMembership({channelMemberships, prepareRecordsOnly: true}),
    ];
    await storeChanges(operator, changes, 'fetchChannelCreator');
    return {user};
  });
}

/** Those of the memberships that belong to one of the channels. */
function membershipsOf(channels: RawChannel[], memberships: RawChannelMembership[]): RawChannelMembership[] {
  const channelIds = new Set(channels.map(({id}) => id));
  return memberships.filter((membership) => channelIds.has(membership.channel_id));
}
