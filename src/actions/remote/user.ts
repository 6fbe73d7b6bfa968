import {type ActionResult, modelsOf, remoteAction, requestAction} from '@/actions/frame';
import {storeChanges, storeOrPrepare} from '@/actions/local/batch';
import {updateChannelsDisplayName} from '@/actions/local/channel_name';
import {setSystemValue} from '@/actions/local/system';
import {prepareOthers, prepareUsers, storeUsers} from '@/actions/local/user';
import {NetworkManager} from '@/client/network_manager';
import type {Client} from '@/client/rest';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {SYSTEM_IDENTIFIERS} from '@/constants/database';
import {MINUTE} from '@/constants/durations';
import {General} from '@/constants/general';
import type {PrepareOption} from '@/database/operator/base';
import {prepareDeletes} from '@/database/operator/pipeline';
import {queryChannelsByTypes} from '@/database/queries/channel';
import {getCurrentUserId} from '@/database/queries/system';
import {getSystemValue} from '@/database/queries/system_value';
import {queryAllUsers, queryUsersById, queryUsersByUsername} from '@/database/queries/user';
import {noneOf, not} from '@/database/records/conditions';
import type {RawUser} from '@/types/user';
import {startDetached} from '@/utils/detached';
import {isPassingFailure} from '@/utils/errors';
import type {AnyUser} from '@/utils/fields';
import {chunk, unique} from '@/utils/lists';
import type {QueryParameters} from '@/utils/query_string';
import {serverQueue} from '@/utils/server_queue';
import {serverNow} from '@/utils/server_time';
import {getLastPictureUpdate} from '@/utils/user';

import {fetchStatusByIds} from './status';
import {lookUpUsers} from './user_lookup';

const {PEOPLE_KNOWN_UNTIL} = SYSTEM_IDENTIFIERS;

/** A path without the server's URL; the empty string while the server has no client. */
export function buildProfileImageUrl(serverUrl: string, userId: string, lastPictureUpdate = 0): string {
  return NetworkManager.findClient(serverUrl)?.getProfilePictureUrl(userId, lastPictureUpdate) ?? '';
}

export function buildProfileImageUrlFromUser(serverUrl: string, user: AnyUser): string {
  return buildProfileImageUrl(serverUrl, user.id, getLastPictureUpdate(user));
}

/** For views to call while they draw: a screenful of calls becomes one request. */
export const fetchUserByIdBatched = serverQueue({waitMs: 500, send: fetchUsersByIds});

/** Asks only for those who are not stored: `users` are the fetched ones. */
export function fetchUsersByIds(serverUrl: string, userIds: readonly string[], {fetchOnly = false} = {}) {
  return remoteAction('fetchUsersByIds', serverUrl, async ({database, operator}) => {
    const existingUsers = await queryUsersById(database, userIds).fetch();
    const storedIds = new Set(existingUsers.map(({id}) => id));
    const missing = unique(userIds).filter((id) => !storedIds.has(id));
    const users = missing.length > 0 ? await lookUpUsers(serverUrl, missing) : [];
    if (!fetchOnly) {
      await storeUsers(operator, users);
    }
    return {users, existingUsers};
  });
}

/** Asks only for those who are not stored, and gives only these. */
export function fetchUsersByUsernames(serverUrl: string, usernames: readonly string[]) {
  return remoteAction('fetchUsersByUsernames', serverUrl, async ({client, database, operator}) => {
    const stored = await queryUsersByUsername(database, usernames).fetch();
    const storedNames = new Set(stored.map(({username}) => username));
    const missing = unique(usernames).filter((name) => !storedNames.has(name));
    const users = missing.length > 0 ? await client.getProfilesByUsernames(missing) : [];
    await storeUsers(operator, users);
    return {users};
  });
}

/** The users who were not stored; their statuses follow. Without `users` the request has failed. */
export async function fetchMissingProfilesByIds(serverUrl: string, userIds: readonly string[]) {
  return followWithStatuses(serverUrl, await fetchUsersByIds(serverUrl, userIds));
}

export async function fetchMissingProfilesByUsernames(serverUrl: string, usernames: readonly string[]) {
  return followWithStatuses(serverUrl, await fetchUsersByUsernames(serverUrl, usernames));
}

export function fetchProfiles(
  serverUrl: string,
  page = 0,
  perPage: number = General.PROFILE_CHUNK_SIZE,
  options: QueryParameters = {},
) {
  return fetchPage('fetchProfiles', serverUrl, (client) => client.getProfiles(page, perPage, options));
}

export function fetchProfilesInTeam(
  serverUrl: string,
  teamId: string,
  page = 0,
  perPage: number = General.PROFILE_CHUNK_SIZE,
  sort = '',
  options: QueryParameters = {},
) {
  return fetchPage('fetchProfilesInTeam', serverUrl, (client) =>
    client.getProfilesInTeam(teamId, page, perPage, sort, options),
  );
}

export function fetchProfilesNotInChannel(
  serverUrl: string,
  teamId: string,
  channelId: string,
  groupConstrained = false,
  page = 0,
  perPage: number = General.PROFILE_CHUNK_SIZE,
) {
  return fetchPage('fetchProfilesNotInChannel', serverUrl, (client) =>
    client.getProfilesNotInChannel(teamId, channelId, groupConstrained, page, perPage),
  );
}

/** Stores those who are new; a search never changes a stored user. */
export function searchProfiles(serverUrl: string, term: string, options?: QueryParameters) {
  return remoteAction('searchProfiles', serverUrl, async ({client, database, operator}) => {
    const data = await client.searchUsers(term, options);
    const foundIds = data.map(({id}) => id);
    const storedIds = new Set(await queryUsersById(database, foundIds).fetchIds());
    const newUsers = data.filter(({id}) => !storedIds.has(id));
    await storeChanges(operator, [prepareOthers(operator, newUsers)], 'searchProfiles');
    return {data};
  });
}

/** Suggestions for a mention. Stores nothing. */
export function searchUsers(serverUrl: string, term: string, teamId: string, channelId?: string) {
  return requestAction(
    'searchUsers',
    serverUrl,
    async (client) => ({users: await client.autocompleteUsers(term, teamId, channelId)}),
    {logoutCheck: 'off'},
  );
}

/**
 * Updates the stored users, and the names of their conversations. Notes up to when all users are known, and goes on
 * from there the next time. So no change is lost when a request has failed or the app was closed meanwhile.
 */
export function updateAllUsersSince(
  serverUrl: string,
  lastSync: number,
  groupLabel?: RequestGroupLabel,
): Promise<ActionResult<{userUpdates: RawUser[]}>> {
  return remoteAction('updateAllUsersSince', serverUrl, async ({client, database, operator}) => {
    const since = (await getSystemValue(database, PEOPLE_KNOWN_UNTIL)) ?? lastSync;
    const askedAt = serverNow(serverUrl);
    const others = queryAllUsers(database).where({id: not(await getCurrentUserId(database))});
    const shares = since ? chunk(await others.fetchIds(), General.MAX_IDS_PER_PROFILES_REQUEST) : [];
    const answers = await Promise.allSettled(shares.map((ids) => client.getProfilesByIds(ids, {since}, groupLabel)));
    const userUpdates = answers.flatMap((answer) => (answer.status === 'fulfilled' ? answer.value : []));
    if (userUpdates.length > 0) {
      const conversations = await queryChannelsByTypes(database, [General.DM_CHANNEL, General.GM_CHANNEL]).fetch();
      const changes = [
        prepareUsers(operator, userUpdates),
        updateChannelsDisplayName(serverUrl, conversations, userUpdates, {prepareRecordsOnly: true}).then(modelsOf),
      ];
      await storeChanges(operator, changes, 'updateAllUsersSince');
    }
    const isIncomplete = answers.some((answer) => answer.status === 'rejected' && isPassingFailure(answer.reason));
    // The server's time is known to the second only.
    await setSystemValue(serverUrl, PEOPLE_KNOWN_UNTIL, isIncomplete ? since : askedAt - MINUTE);
    return {userUpdates};
  });
}

/** A guest sees only those who share a channel with them. The posts and memberships of the others stay. */
export function updateUsersNoLongerVisible(serverUrl: string, {prepareRecordsOnly}: PrepareOption) {
  return remoteAction('updateUsersNoLongerVisible', serverUrl, async ({client, database, operator}) => {
    const visibleIds = [...(await client.getKnownUsers()), await getCurrentUserId(database)];
    const hidden = queryAllUsers(database).where({id: noneOf(visibleIds)});
    const deletions = prepareDeletes(await hidden.fetch());
    return storeOrPrepare(operator, [deletions], 'updateUsersNoLongerVisible', {prepareRecordsOnly});
  });
}

export function fetchTeamAndChannelMembership(serverUrl: string, userId: string, teamId: string, channelId?: string) {
  return remoteAction(
    'fetchTeamAndChannelMembership',
    serverUrl,
    async ({client, operator}) => {
      const [inTeam, inChannel] = await Promise.all([
        client.getTeamMember(teamId, userId),
        channelId ? client.getChannelMember(channelId, userId) : undefined,
      ]);
      const changes = [
        operator.handleTeamMemberships({teamMemberships: [inTeam], prepareRecordsOnly: true}),
        inChannel && operator.handleChannelMembership({channelMemberships: [inChannel], prepareRecordsOnly: true}),
      ];
      await storeChanges(operator, changes, 'fetchTeamAndChannelMembership');
      return {};
    },
    {logoutCheck: 'off'},
  );
}

function followWithStatuses(serverUrl: string, fetched: ActionResult<{users: RawUser[]}>): {users?: RawUser[]} {
  if ('error' in fetched) {
    return {};
  }
  const userIds = fetched.users.map(({id}) => id);
  startDetached(fetchStatusByIds(serverUrl, userIds), 'fetchStatusByIds');
  return {users: fetched.users};
}

function fetchPage(name: string, serverUrl: string, request: (client: Client) => Promise<RawUser[]>) {
  return remoteAction(name, serverUrl, async ({client, operator}) => {
    const users = await request(client);
    await storeChanges(operator, [prepareOthers(operator, users)], name);
    return {users};
  });
}
