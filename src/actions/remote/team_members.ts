import {type ActionResult, localAction, remoteAction, requestAction} from '@/actions/frame';
import type {ServerDatabase} from '@/database/manager/open_databases';
import {collectModels} from '@/database/operator/models';
import type {ServerDataOperator} from '@/database/operator/server';
import {prepareCategoriesAndCategoriesChannels} from '@/database/queries/category';
import {getDefaultChannelForTeam} from '@/database/queries/channel';
import {prepareMyChannelsForTeam} from '@/database/queries/channel_storing';
import {getCurrentUserId} from '@/database/queries/system';
import {prepareMyTeams} from '@/database/queries/team';
import type {Database} from '@/database/records/database';
import {device} from '@/platform/device';
import type {RawTeam, RawTeamMembership} from '@/types/team';
import {startDetached} from '@/utils/detached';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {isRefusal} from '@/utils/errors';
import {unique} from '@/utils/lists';
import {withMark} from '@/utils/promises';
import {whileTeamLoads} from '@/utils/team_loading';

import {fetchMyChannelsForTeam} from './channel';
import {fetchPostsForChannel} from './post';
import {fetchRolesIfNeeded} from './role';
import {fetchMyTeam, updateCanJoinTeams} from './team';

export function addCurrentUserToTeam(
  serverUrl: string,
  teamId: string,
  fetchOnly = false,
): Promise<ActionResult<{member: RawTeamMembership}>> {
  return localAction('addCurrentUserToTeam', serverUrl, async ({database}) => {
    const userId = await getCurrentUserId(database);
    return userId ? addUserToTeam(serverUrl, teamId, userId, fetchOnly) : {error: 'no current user'};
  });
}

/** Only a newcomer's joining may be undone: a team that is not stored yet may long have been the user's own. */
export async function joinLinkedTeam(serverUrl: string, teamId: string): Promise<ActionResult<{isNewcomer: boolean}>> {
  const before = await fetchMyTeam(serverUrl, teamId, true);
  const isNewcomer = 'error' in before ? isRefusal(before.error) : before.memberships[0].delete_at > 0;
  const added = await addCurrentUserToTeam(serverUrl, teamId);
  return 'error' in added ? added : {isNewcomer};
}

/** Stores the team as one of the current user's own, with its channels. To add others, see `addUsersToTeam`. */
export function addUserToTeam(serverUrl: string, teamId: string, userId: string, fetchOnly = false) {
  return remoteAction('addUserToTeam', serverUrl, async ({client, ...server}) => {
    const member = await whileAddingTo(teamId, async () => {
      const team = await client.getTeam(teamId);
      const membership = await client.addToTeam(teamId, userId);
      if (!fetchOnly) {
        await whileTeamLoads(serverUrl, () => storeJoinedTeam(serverUrl, server, team, membership));
        startDetached(fetchPostsForTablet(serverUrl, server.database, teamId), 'fetchPostsForTablet');
      }
      return membership;
    });
    startDetached(updateCanJoinTeams(serverUrl), 'updateCanJoinTeams');
    return {member};
  });
}

/** One outcome for each user: those who could not be added have an `error` there. */
export function addUsersToTeam(serverUrl: string, teamId: string, userIds: readonly string[], fetchOnly = false) {
  return remoteAction('addUsersToTeam', serverUrl, ({client, operator}) =>
    whileAddingTo(teamId, async () => {
      const members = await client.addUsersToTeamGracefully(teamId, userIds);
      if (!fetchOnly) {
        const added = members.flatMap(({member}) => member ?? []);
        await storeMemberships(serverUrl, operator, added);
      }
      return {members};
    }),
  );
}

export function getTeamMembersByIds(serverUrl: string, teamId: string, userIds: readonly string[], fetchOnly = false) {
  return remoteAction('getTeamMembersByIds', serverUrl, async ({client, operator}) => {
    const members = await client.getTeamMembersByIds(teamId, userIds);
    if (!fetchOnly) {
      await storeMemberships(serverUrl, operator, members);
    }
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
function whileAddingTo<T>(teamId: string, work: () => Promise<T>): Promise<T> {
  return withMark(
    () => EphemeralStore.startAddingToTeam(teamId),
    () => EphemeralStore.finishAddingToTeam(teamId),
    work,
  );
}

/** The user has joined even when the channels cannot be fetched: the next synchronisation brings them. */
async function storeJoinedTeam(
  serverUrl: string,
  {database, operator}: ServerDatabase,
  team: RawTeam,
  membership: RawTeamMembership,
) {
  startFetchingRoles(serverUrl, [membership]);
  const fetched = await fetchMyChannelsForTeam(serverUrl, team.id, false, 0, true);
  const ofChannels =
    'error' in fetched
      ? []
      : [
          ...(await prepareMyChannelsForTeam(operator, fetched.channels, fetched.memberships)),
          prepareCategoriesAndCategoriesChannels(operator, fetched.categories, true),
        ];
  const models = await collectModels(database, [...prepareMyTeams(operator, [team], [membership]), ...ofChannels]);
  await operator.batchRecords(models, 'addUserToTeam');
}

/** A tablet shows a channel beside the list at once. */
async function fetchPostsForTablet(serverUrl: string, database: Database, teamId: string) {
  const channel = device.isTablet() ? await getDefaultChannelForTeam(database, teamId) : undefined;
  if (channel) {
    await fetchPostsForChannel(serverUrl, channel.id);
  }
}

async function storeMemberships(serverUrl: string, operator: ServerDataOperator, teamMemberships: RawTeamMembership[]) {
  if (teamMemberships.length > 0) {
    startFetchingRoles(serverUrl, teamMemberships);
    await operator.handleTeamMemberships({teamMemberships, prepareRecordsOnly: false});
  }
}

function startFetchingRoles(serverUrl: string, memberships: RawTeamMembership[]) {
  const names = unique(memberships.flatMap(({roles}) => roles.split(' ')));
  startDetached(fetchRolesIfNeeded(serverUrl, names), 'fetchRolesIfNeeded');
}
