import {type ActionResult, remoteAction, requestAction} from '@/actions/frame';
import {storeChanges} from '@/actions/local/batch';
import {deleteChannelMembership} from '@/actions/local/channel_change';
import {prepareUsers} from '@/actions/local/user';
import {untilGone} from '@/actions/until_copied';
import {getCurrentUserId} from '@/database/queries/system';
import type {RawChannelMembership} from '@/types/channel';
import type {RawUser} from '@/types/user';
import type {QueryParameters} from '@/utils/query_string';

import {fetchProfilesInChannel} from './channel_profiles';
import {fetchRolesIfNeeded} from './role';
import {fetchUsersByIds} from './user';

type Member = {member: RawChannelMembership};

/**
 * Adds users to the channel. `rootId` names the thread in which the server announces them. If one cannot be added, none
 * is stored.
 */
export function addMembersToChannel(
  serverUrl: string,
  channelId: string,
  userIds: string[],
  rootId = '',
): Promise<ActionResult<{channelMemberships: RawChannelMembership[]}>> {
  return remoteAction('addMembersToChannel', serverUrl, async ({client, operator}) => {
    const channelMemberships = await Promise.all(userIds.map((id) => client.addToChannel(id, channelId, rootId)));
    const fetched = await fetchUsersByIds(serverUrl, userIds, {fetchOnly: true});
    const users = 'error' in fetched ? [] : fetched.users;
    const changes = [
      prepareUsers(operator, users),
      operator.handleChannelMembership({channelMemberships, prepareRecordsOnly: true}),
    ];
    await storeChanges(operator, changes, 'addMembersToChannel');
    return {channelMemberships};
  });
}

export function removeMemberFromChannel(serverUrl: string, channelId: string, userId: string): Promise<ActionResult> {
  return remoteAction('removeMemberFromChannel', serverUrl, async ({client, operator}) => {
    await untilGone(() => client.removeFromChannel(userId, channelId));
    await deleteChannelMembership(operator, userId, channelId);
    return {};
  });
}

/** One page of a channel's users with their memberships. Stores nothing. What cannot be fetched is an empty list. */
export async function fetchChannelMemberships(
  serverUrl: string,
  channelId: string,
  query: QueryParameters,
): Promise<ActionResult<{users: RawUser[]; members: RawChannelMembership[]}>> {
  const profiles = await fetchProfilesInChannel(serverUrl, channelId, {query, fetchOnly: true});
  if ('error' in profiles) {
    return profiles;
  }
  const {users} = profiles;
  const userIds = users.map(({id}) => id);
  const memberships = await fetchChannelMembersByIds(serverUrl, channelId, userIds);
  return {users, members: 'error' in memberships ? [] : memberships.members};
}

export function updateChannelMemberSchemeRoles(
  serverUrl: string,
  channelId: string,
  userId: string,
  {isSchemeUser, isSchemeAdmin}: {isSchemeUser: boolean; isSchemeAdmin: boolean},
): Promise<ActionResult<Partial<Member>>> {
  return remoteAction('updateChannelMemberSchemeRoles', serverUrl, async ({client}) => {
    await client.updateChannelMemberSchemeRoles(channelId, userId, isSchemeUser, isSchemeAdmin);
    // The roles have changed even if this fails.
    const fetched = await fetchMemberInChannel(serverUrl, channelId, userId);
    return 'error' in fetched ? {} : fetched;
  });
}

export function getChannelTimezones(
  serverUrl: string,
  channelId: string,
): Promise<ActionResult<{channelTimezones: string[]}>> {
  return remoteAction(
    'getChannelTimezones',
    serverUrl,
    async ({client}) => ({channelTimezones: await client.getChannelTimezones(channelId)}),
    {logoutCheck: 'off'},
  );
}

function fetchChannelMembersByIds(serverUrl: string, channelId: string, userIds: string[]) {
  return requestAction('fetchChannelMembersByIds', serverUrl, async (client) => ({
    members: userIds.length > 0 ? await client.getChannelMembersByIds(channelId, userIds) : [],
  }));
}

/** For the current user, this stores the row in the channel list and the roles instead of a plain membership. */
function fetchMemberInChannel(serverUrl: string, channelId: string, userId: string): Promise<ActionResult<Member>> {
  return remoteAction('fetchMemberInChannel', serverUrl, async ({client, database, operator}) => {
    const member = await client.getMemberInChannel(channelId, userId);
    if (userId === (await getCurrentUserId(database))) {
      const [channel] = await Promise.all([
        client.getChannel(channelId),
        fetchRolesIfNeeded(serverUrl, member.roles.split(' ')),
      ]);
      await operator.handleMyChannel({channels: [channel], myChannels: [member], prepareRecordsOnly: false});
    } else {
      await operator.handleChannelMembership({channelMemberships: [member], prepareRecordsOnly: false});
    }
    return {member};
  });
}
