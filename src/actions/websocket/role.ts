import {storeChanges} from '@/actions/local/batch';
import {fetchRolesModels} from '@/actions/remote/role';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getRoleById} from '@/database/queries/role';
import {getCurrentUserId} from '@/database/queries/system';
import {getMyTeamById} from '@/database/queries/team';
import {getCurrentUser} from '@/database/queries/user';
import type {RawRole} from '@/types/role';
import type {RawTeamMembership} from '@/types/team';
import type {WebSocketMessage} from '@/types/websocket';
import {isGuest} from '@/utils/user';

import {parseField} from './parse_field';

/** Only the user's own roles are stored, so changes of other roles are ignored. */
export async function handleRoleUpdatedEvent(serverUrl: string, event: WebSocketMessage) {
  const {database, operator} = getServerDatabaseAndOperator(serverUrl);
  const role = parseField<RawRole>(event, 'role');
  if (role && (await getRoleById(database, role.id))) {
    await operator.handleRole({roles: [role], prepareRecordsOnly: false});
  }
}

export async function handleUserRoleUpdatedEvent(serverUrl: string, {data}: WebSocketMessage<{roles: string}>) {
  const {database, operator} = getServerDatabaseAndOperator(serverUrl);
  const me = await getCurrentUser(database);
  if (!me) {
    return;
  }
  const roles = await fetchRolesModels(serverUrl, data.roles);
  me.prepareUpdate((row) => {
    row.roles = data.roles;
    row.isGuest = isGuest(data.roles);
  });
  await storeChanges(operator, [roles, me], 'handleUserRoleUpdatedEvent');
}

export async function handleTeamMemberRoleUpdatedEvent(serverUrl: string, event: WebSocketMessage) {
  const {database, operator} = getServerDatabaseAndOperator(serverUrl);
  const member = parseField<RawTeamMembership>(event, 'member');
  if (!member || member.delete_at > 0 || member.user_id !== (await getCurrentUserId(database))) {
    return;
  }
  // The user may have left the team already.
  if (!(await getMyTeamById(database, member.team_id))) {
    return;
  }
  const changes = [
    await fetchRolesModels(serverUrl, member.roles),
    operator.handleMyTeam({myTeams: [{id: member.team_id, roles: member.roles}], prepareRecordsOnly: true}),
    operator.handleTeamMemberships({teamMemberships: [member], prepareRecordsOnly: true}),
  ];
  await storeChanges(operator, changes, 'handleTeamMemberRoleUpdatedEvent');
}
