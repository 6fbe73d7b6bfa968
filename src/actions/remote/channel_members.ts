import {type ActionResult, remoteAction} from '@/actions/frame';
import {resolveAndFlattenModels} from '@/actions/local/batch';
import {deleteChannelMembership} from '@/database/queries/channel_storing';
import {getCurrentUserId} from '@/database/queries/system';
import type {ChannelMemberCountByGroup, RawChannelMembership} from '@/types/channel';
import type {RawUser} from '@/types/user';

import {fetchProfilesInChannel} from './channel_profiles';
import {fetchRolesIfNeeded} from './role';
import {fetchUsersByIds} from './user';

type Member = {member: RawChannelMembership};

/** `rootId` names the thread in which the server announces them. If one cannot be added, none is stored. */
export function addMembersToChannel(
  serverUrl: string,
  channelId: string,
  userIds: string[],
  rootId = '',
  fetchOnly = false,
): Promise<ActionResult<{channelMemberships: RawChannelMembership[]}>> {
  return remoteAction('addMembersToChannel', serverUrl, async ({client, operator}) => {
    const channelMemberships = await Promise.all(userIds.map((id) => client.addToChannel(id, channelId, rootId)));
    if (!fetchOnly) {
      const fetched = await fetchUsersByIds(serverUrl, userIds, true);
      const users = 'error' in fetched ? [] : fetched.users;
      const changes = [
        users.length > 0 ? operator.handleUsers({users, prepareRecordsOnly: true}) : undefined,
        operator.handleChannelMembership({channelMemberships, prepareRecordsOnly: true}),
      ];
      await resolveAndFlattenModels(operator, changes, 'addMembersToChannel');
    }
    return {channelMemberships};
  });
}

export function removeMemberFromChannel(serverUrl: string, channelId: string, userId: string): Promise<ActionResult> {
  return remoteAction('removeMemberFromChannel', serverUrl, async ({client, operator}) => {
    await client.removeFromChannel(userId, channelId);
    await deleteChannelMembership(operator, userId, channelId);
    return {};
  });
}

function fetchChannelMembersByIds(
  serverUrl: string,
  channelId: string,
  userIds: string[],
  fetchOnly = false,
): Promise<ActionResult<{members: RawChannelMembership[]}>> {
  return remoteAction('fetchChannelMembersByIds', serverUrl, async ({client, operator}) => {
    const members = userIds.length > 0 ? await client.getChannelMembersByIds(channelId, userIds) : [];
    if (!fetchOnly && members.length > 0) {
      await operator.handleChannelMembership({channelMemberships: members, prepareRecordsOnly: false});
    }
    return {members};
  });
}

/** Of the current user it stores the own state in the channel, with the roles that this names. */
function fetchMemberInChannel(
  serverUrl: string,
  channelId: string,
  userId: string,
  fetchOnly = false,
): Promise<ActionResult<Member>> {
  return remoteAction('getMemberInChannel', serverUrl, async ({client, database, operator}) => {
    const member = await client.getMemberInChannel(channelId, userId);
    if (fetchOnly) {
      return {member};
    }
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

/** One page of a channel's users with their memberships. What cannot be fetched is an empty list. */
export async function fetchChannelMemberships(
  serverUrl: string,
  channelId: string,
  options: Parameters<typeof fetchProfilesInChannel>[3],
  fetchOnly = false,
): Promise<{users: RawUser[]; members: RawChannelMembership[]}> {
  const profiles = await fetchProfilesInChannel(serverUrl, channelId, undefined, options, fetchOnly);
  const users = 'error' in profiles ? [] : profiles.users;
  const userIds = users.map(({id}) => id);
  const memberships = await fetchChannelMembersByIds(serverUrl, channelId, userIds, true);
  return {users, members: 'error' in memberships ? [] : memberships.members};
}

export function updateChannelMemberSchemeRoles(
  serverUrl: string,
  channelId: string,
  userId: string,
  isSchemeUser: boolean,
  isSchemeAdmin: boolean,
  fetchOnly = false,
): Promise<ActionResult<Partial<Member>>> {
  return remoteAction('updateChannelMemberSchemeRoles', serverUrl, async ({client}) => {
    await client.updateChannelMemberSchemeRoles(channelId, userId, isSchemeUser, isSchemeAdmin);
    return fetchOnly ? {} : fetchMemberInChannel(serverUrl, channelId, userId);
  });
}

export function getChannelMemberCountsByGroup(
  serverUrl: string,
  channelId: string,
  includeTimezones = false,
): Promise<ActionResult<{channelMemberCountsByGroup: ChannelMemberCountByGroup[]}>> {
  return remoteAction(
    'getChannelMemberCountsByGroup',
    serverUrl,
    async ({client}) => ({
      channelMemberCountsByGroup: await client.getChannelMemberCountsByGroup(channelId, includeTimezones),
    }),
    {logoutCheck: 'off'},
  );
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
