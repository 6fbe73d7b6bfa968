import {orThrow} from '@/actions/frame';
import {removeUserFromTeam} from '@/actions/local/team';
import {fetchMyTeam, updateCanJoinTeams} from '@/actions/remote/team';
import {fetchAndStoreJoinedTeamInfo, whileAddingTo} from '@/actions/remote/team_member';
import {handleKickFromTeam} from '@/actions/remote/team_switch';
import {untilCopied} from '@/actions/until_copied';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getMyTeamById} from '@/database/queries/team';
import type {RawTeam} from '@/types/team';
import type {WebSocketMessage} from '@/types/websocket';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {isRefused} from '@/utils/errors';
import {whileTeamLoads} from '@/utils/team_loading';

import {parseField} from './parse_field';
import {forgetUsersHiddenFromGuest} from './user';

type MemberEvent = WebSocketMessage<{team_id: string}>;
type MyTeam = Awaited<ReturnType<typeof fetchMyTeam>>;

export async function handleTeamArchived(serverUrl: string, event: WebSocketMessage) {
  const team = parseField<RawTeam>(event, 'team');
  if (team) {
    await loseTeam(serverUrl, team.id);
  }
}

export function handleLeaveTeamEvent(serverUrl: string, {data}: MemberEvent) {
  return loseTeam(serverUrl, data.team_id);
}

export async function handleUpdateTeamEvent(serverUrl: string, event: WebSocketMessage) {
  const {database, operator} = getServerDatabaseAndOperator(serverUrl);
  const team = parseField<RawTeam>(event, 'team');
  // The user may have left the team already.
  if (team && (await getMyTeamById(database, team.id))) {
    await operator.handleTeam({teams: [team], prepareRecordsOnly: false});
  }
}

/** For a server's older copies, the user may have left the team before, or it may be archived. */
export function handleUserAddedToTeamEvent(serverUrl: string, {data}: MemberEvent) {
  return gainTeam(serverUrl, data.team_id, (answer) =>
    'error' in answer ? isRefused(answer) : [...answer.teams, ...answer.memberships].some(({delete_at}) => delete_at),
  );
}

/** People who are not in the team get this event, too. So a refusal counts at once. */
export async function handleTeamRestored(serverUrl: string, event: WebSocketMessage) {
  const team = parseField<RawTeam>(event, 'team');
  if (team) {
    await gainTeam(serverUrl, team.id, (answer) => !('error' in answer) && answer.teams[0].delete_at > 0);
  }
}

/** The screens must move to another team before the rows of this one are deleted. */
async function loseTeam(serverUrl: string, teamId: string) {
  const {database} = getServerDatabaseAndOperator(serverUrl);
  if (await getMyTeamById(database, teamId)) {
    await handleKickFromTeam(serverUrl, teamId);
    await removeUserFromTeam(serverUrl, teamId);
    await forgetUsersHiddenFromGuest(serverUrl);
  }
  await updateCanJoinTeams(serverUrl);
}

/**
 * Adds a team that the user is in by now, unless an earlier event has added it or the user is joining it on this device.
 * `isOld` tells which answers do not know of the event yet.
 */
async function gainTeam(serverUrl: string, teamId: string, isOld: (answer: MyTeam) => boolean) {
  const {database} = getServerDatabaseAndOperator(serverUrl);
  if (EphemeralStore.isAddingToTeam(serverUrl, teamId) || (await getMyTeamById(database, teamId))) {
    return;
  }
  const add = async () => {
    const fetched = await untilCopied(() => fetchMyTeam(serverUrl, teamId, {fetchOnly: true}), isOld);
    const {teams, memberships} = orThrow(fetched);
    await whileTeamLoads(serverUrl, () => fetchAndStoreJoinedTeamInfo(serverUrl, teams[0], memberships[0]));
  };
  try {
    await whileAddingTo(serverUrl, teamId, add);
  } finally {
    await updateCanJoinTeams(serverUrl);
  }
}
