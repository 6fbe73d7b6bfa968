import {modelsOf, orThrow} from '@/actions/frame';
import {storeChanges} from '@/actions/local/batch';
import {
  deleteChannelMembership,
  deletePostsForChannel,
  updateMyChannelFromWebsocket,
} from '@/actions/local/channel_change';
import {fetchChannelStats} from '@/actions/remote/channel';
import {loseChannel} from '@/actions/remote/channel_join';
import {fetchPostsForChannel} from '@/actions/remote/post';
import {requestBadgeRefresh} from '@/actions/remote/push_badge';
import {fetchRolesModels} from '@/actions/remote/role';
import {fetchNewChannel} from '@/actions/remote/sync/crossed_events';
import {fetchUsersByIds} from '@/actions/remote/user';
import {Events} from '@/constants/events';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getChannelById, getMyChannel, queryMyChannelSettingsByIds} from '@/database/queries/channel';
import {getCurrentChannelId, getCurrentUserId} from '@/database/queries/system';
import {loadCallForChannel} from '@/plugins/calls/load';
import type {RawChannelMembership} from '@/types/channel';
import type {WebSocketMessage} from '@/types/websocket';
import {startDetached} from '@/utils/detached';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {CHANNEL_PUSH_BADGE_PROPS, pushBadgePropsChanged} from '@/utils/push_badge';
import {serverQueue} from '@/utils/server_queue';

import {channelIdOf} from './handler';
import {parseField} from './parse_field';
import {forgetUsersHiddenFromGuest} from './user';

/** Counts the open channel's members: others are counted when they open. A whole department may come at once. */
const countMembers = serverQueue({
  waitMs: 200,
  async send(serverUrl, channelIds) {
    const openId = await getCurrentChannelId(getServerDatabaseAndOperator(serverUrl).database);
    return channelIds.includes(openId) ? fetchChannelStats(serverUrl, openId) : undefined;
  },
});

type MemberEvent = WebSocketMessage<{user_id?: string; team_id?: string; remover_id?: string}>;

export async function handleUserAddedToChannelEvent(serverUrl: string, event: MemberEvent) {
  const {database} = getServerDatabaseAndOperator(serverUrl);
  const [userId, channelId] = [userIdOf(event), channelIdOf(event)];
  if (userId !== (await getCurrentUserId(database))) {
    await addOtherUser(serverUrl, userId, channelId);
  } else if (
    EphemeralStore.isAddingToTeam(serverUrl, event.data.team_id ?? '') ||
    (await getMyChannel(database, channelId))
  ) {
    // The channel comes with its team, or the user has joined it on this device.
    return;
  } else {
    await fetchNewChannel(serverUrl, channelId, 'handleUserAddedToChannelEvent - prepareMyChannelsForTeam');
    await fetchPostsForChannel(serverUrl, channelId);
    startDetached(loadCallForChannel(serverUrl, channelId), 'Loading the call of a channel');
  }
  countMembers(serverUrl, channelId);
}

export async function handleUserRemovedFromChannelEvent(serverUrl: string, event: MemberEvent) {
  const {database, operator} = getServerDatabaseAndOperator(serverUrl);
  const [userId, channelId] = [userIdOf(event), channelIdOf(event)];
  if (userId === (await getCurrentUserId(database))) {
    // Whoever has left by a command or elsewhere gets an alert here, too: what they type would go on into the next
    // channel. If a server does not say who removed them, a channel that has gone already was left on this device.
    const {remover_id} = event.data;
    const hasLeft = remover_id ? remover_id === userId : !(await getMyChannel(database, channelId));
    await loseChannel(serverUrl, channelId, {event: hasLeft ? Events.LEFT_CHANNEL : Events.LEAVE_CHANNEL});
  } else {
    await deleteChannelMembership(operator, userId, channelId);
    countMembers(serverUrl, channelId);
  }
  await forgetUsersHiddenFromGuest(serverUrl);
}

/** The user's own roles, notification settings or translation choice in a channel. */
export async function handleChannelMemberUpdatedEvent(serverUrl: string, event: WebSocketMessage) {
  const {database, operator} = getServerDatabaseAndOperator(serverUrl);
  const member = parseField<RawChannelMembership>(event, 'channelMember');
  const stored = member && (await getMyChannel(database, member.channel_id));
  if (!stored) {
    return;
  }
  if (stored.autotranslationDisabled !== Boolean(member.autotranslation_disabled)) {
    // Posts are stored with their translations, so they have to be fetched again.
    orThrow(await deletePostsForChannel(serverUrl, stored.id, {prepareRecordsOnly: false}));
  }
  const settings = await queryMyChannelSettingsByIds(database, [member.channel_id]).fetchFirst();
  const changesBadge = pushBadgePropsChanged(CHANNEL_PUSH_BADGE_PROPS, settings?.notifyProps, member.notify_props);
  const changes = [
    await fetchRolesModels(serverUrl, member.roles),
    updateMyChannelFromWebsocket(serverUrl, member, {prepareRecordsOnly: true}).then(modelsOf),
    operator.handleMyChannelSettings({settings: [member], prepareRecordsOnly: true}),
    operator.handleChannelMembership({channelMemberships: [member], prepareRecordsOnly: true}),
  ];
  await storeChanges(operator, changes, 'handleChannelMemberUpdatedEvent');
  if (changesBadge) {
    await requestBadgeRefresh(serverUrl);
  }
}

function userIdOf({data, broadcast}: MemberEvent): string {
  return data.user_id || broadcast.user_id;
}

async function addOtherUser(serverUrl: string, userId: string, channelId: string) {
  const {database, operator} = getServerDatabaseAndOperator(serverUrl);
  await fetchUsersByIds(serverUrl, [userId]);
  if (await getChannelById(database, channelId)) {
    const channelMemberships = [{channel_id: channelId, user_id: userId}];
    const membership = operator.handleChannelMembership({channelMemberships, prepareRecordsOnly: true});
    await storeChanges(operator, [membership], 'handleUserAddedToChannelEvent');
  }
}
