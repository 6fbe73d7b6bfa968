import {type ActionResult, localAction, modelsOf, remoteAction, requestAction} from '@/actions/frame';
import {storeChanges} from '@/actions/local/batch';
import {storeCategories} from '@/actions/local/category';
import {storeMyChannelsForTeam} from '@/actions/local/channel_store';
import {prepareMyTeams} from '@/actions/local/team';
import {untilCopied} from '@/actions/until_copied';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import type {ServerDataOperator} from '@/database/operator/server';
import {getDefaultChannelForTeam} from '@/database/queries/channel';
import {getCurrentUserId} from '@/database/queries/system';
import type {Database} from '@/database/records/database';
import {synchroniseAgain, synchroniseOnceMore} from '@/managers/websocket/resync';
import {device} from '@/platform/device';
import type {RawTeam, RawTeamMembership} from '@/types/team';
import {isDMorGM} from '@/utils/channel';
import {startDetached} from '@/utils/detached';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {isPassingFailure, isRefusal} from '@/utils/errors';
import {withMark} from '@/utils/promises';
import {whileTeamLoads} from '@/utils/team_loading';

import {fetchMyChannelsForTeam} from './channel';
import {fetchMissingDirectChannelsInfo} from './channel_name';
import {fetchPostsForChannel} from './post';
import {fetchRoles, fetchRolesModels} from './role';
import {fetchMyTeam, updateCanJoinTeams} from './team';

export function addCurrentUserToTeam(
  serverUrl: string,
  teamId: string,
  known?: RawTeamMembership,
): Promise<ActionResult<{member: RawTeamMembership}>> {
  return localAction('addCurrentUserToTeam', serverUrl, async ({database}) => {
    const userId = await getCurrentUserId(database);
    return userId ? addUserToTeam(serverUrl, teamId, userId, known) : {error: 'no current user'};
  });
}

/**
 * Joins the team of a link. The user may already be a member although the team is not stored here. Then the server is
 * not asked to add them, which it might refuse, and `isNewcomer` is false: a failure later on must not make them leave.
 */
export async function joinLinkedTeam(serverUrl: string, teamId: string): Promise<ActionResult<{isNewcomer: boolean}>> {
  const before = await fetchMyTeam(serverUrl, teamId, {fetchOnly: true});
  const membership = 'error' in before ? undefined : before.memberships.find(({delete_at}) => !delete_at);
  const isNewcomer = 'error' in before ? isRefusal(before.error) : !membership;
  const added = await addCurrentUserToTeam(serverUrl, teamId, membership);
  return 'error' in added ? added : {isNewcomer};
}

/** Stores all in one write, so that the team appears with its channels, or without them when they cannot be fetched. */
export async function fetchAndStoreJoinedTeamInfo(serverUrl: string, team: RawTeam, membership: RawTeamMembership) {
  const {operator} = getServerDatabaseAndOperator(serverUrl);
  if (team.delete_at || membership.delete_at) {
    // The team was archived since, or the user has left it.
    return;
  }
  const result = await untilCopied(() => fetchMyChannelsForTeam(serverUrl, team.id));
  const {channels = [], memberships = [], categories = []} = 'error' in result ? {} : result;
  const changes = [
    await fetchRolesModels(serverUrl, ...[membership, ...memberships].map(({roles}) => roles)),
    storeCategories(serverUrl, categories, {prune: true, prepareRecordsOnly: true}).then(modelsOf),
    storeMyChannelsForTeam(serverUrl, channels, memberships, {prepareRecordsOnly: true}).then(modelsOf),
    ...prepareMyTeams(operator, [team], [membership]),
  ];
  await storeChanges(operator, changes, 'fetchAndStoreJoinedTeamInfo');
  if ('error' in result && isPassingFailure(result.error)) {
    synchroniseAgain(serverUrl);
  }
  // The list may hold channels of an earlier stay, and lack those to which somebody has just added the user.
  synchroniseOnceMore(serverUrl);
  // The server lists conversations only together with a team. A user who had no team gets theirs now.
  startDetached(fetchMissingDirectChannelsInfo(serverUrl, channels.filter(isDMorGM)), 'Naming the conversations');
}

/** One outcome for each user: those who could not be added have an `error` there. */
export function addUsersToTeam(serverUrl: string, teamId: string, userIds: readonly string[]) {
  return remoteAction('addUsersToTeam', serverUrl, ({client, operator}) =>
    whileAddingTo(serverUrl, teamId, async () => {
      const members = await client.addUsersToTeamGracefully(teamId, userIds);
      const added = members.flatMap(({member}) => member ?? []);
      await storeMemberships(serverUrl, operator, added);
      return {members};
    }),
  );
}

export function getTeamMembersByIds(serverUrl: string, teamId: string, userIds: readonly string[]) {
  return remoteAction('getTeamMembersByIds', serverUrl, async ({client, operator}) => {
    const members = await client.getTeamMembersByIds(teamId, userIds);
    await storeMemberships(serverUrl, operator, members);
    return {members};
  });
}

/** One outcome for each address: those that could not be invited have an `error` there. */
export function sendEmailInvitesToTeam(serverUrl: string, teamId: string, emails: readonly string[]) {
  return requestAction('sendEmailInvitesToTeam', serverUrl, async (client) => ({
    members: await client.sendEmailInvitesToTeamGracefully(teamId, emails),
  }));
}

export function sendGuestEmailInvitesToTeam(
  serverUrl: string,
  teamId: string,
  emails: readonly string[],
  channelIds: readonly string[],
  message = '',
  guestMagicLink = false,
) {
  return requestAction('sendGuestEmailInvitesToTeam', serverUrl, async (client) => ({
    members: await client.sendGuestEmailInvitesToTeamGracefully(teamId, emails, channelIds, message, guestMagicLink),
  }));
}

/** The websocket handlers leave the team alone meanwhile. */
export function whileAddingTo<T>(serverUrl: string, teamId: string, work: () => Promise<T>): Promise<T> {
  return withMark(
    () => EphemeralStore.startAddingToTeam(serverUrl, teamId),
    () => EphemeralStore.finishAddingToTeam(serverUrl, teamId),
    work,
  );
}

/** Stores the team as one of the current user's own, with its channels. To add others, see `addUsersToTeam`. */
function addUserToTeam(serverUrl: string, teamId: string, userId: string, known?: RawTeamMembership) {
  return remoteAction(
    'addUserToTeam',
    serverUrl,
    async ({client, database}) => {
      const member = await whileAddingTo(serverUrl, teamId, async () => {
        const team = await client.getTeam(teamId);
        const membership = known ?? (await client.addToTeam(teamId, userId));
        await whileTeamLoads(serverUrl, () => fetchAndStoreJoinedTeamInfo(serverUrl, team, membership));
        startDetached(fetchPostsForTablet(serverUrl, database, teamId), 'fetchPostsForTablet');
        return membership;
      });
      startDetached(updateCanJoinTeams(serverUrl), 'updateCanJoinTeams');
      return {member};
    },
    {hasNoEcho: true},
  );
}

/** A tablet shows a channel beside the list at once, so it needs the posts. */
async function fetchPostsForTablet(serverUrl: string, database: Database, teamId: string) {
  const channel = device.isTablet() ? await getDefaultChannelForTeam(database, teamId) : undefined;
  if (channel) {
    await fetchPostsForChannel(serverUrl, channel.id);
  }
}

async function storeMemberships(serverUrl: string, operator: ServerDataOperator, teamMemberships: RawTeamMembership[]) {
  if (teamMemberships.length > 0) {
    startDetached(fetchRoles(serverUrl, teamMemberships), 'Fetching the roles');
    await operator.handleTeamMemberships({teamMemberships, prepareRecordsOnly: false});
  }
}
