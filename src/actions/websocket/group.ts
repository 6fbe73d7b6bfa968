import {fetchGroupsForChannel, fetchGroupsForMember, fetchGroupsForTeam} from '@/actions/remote/group';
import {QX_TABLES} from '@/constants/database';
import {getServerDatabaseAndOperator, type ServerDatabase} from '@/database/manager/open_databases';
import {generateGroupAssociationId} from '@/database/operator/keys';
import type {Model} from '@/database/records/model';
import type {RawGroup} from '@/types/group';
import type {WebSocketMessage} from '@/types/websocket';
import {startDetached} from '@/utils/detached';
import {logError} from '@/utils/log';

import {parseField} from './parse_field';

const {GROUP_MEMBERSHIP, GROUP_TEAM} = QX_TABLES.SERVER;

type GroupMember = {group_id: string; user_id: string};
type GroupTeam = {group_id: string; team_id: string};

const ADD_ONE = {keepOthers: true, prepareRecordsOnly: false};

export const handleGroupReceivedEvent = groupHandler<RawGroup>('group', (group, {operator}) =>
  operator.handleGroups({groups: [group], prepareRecordsOnly: false}),
);

export const handleGroupMemberAddEvent = groupHandler<GroupMember>('group_member', (member, {operator}) =>
  operator.handleGroupMembershipsForMember({userId: member.user_id, groups: [{id: member.group_id}], ...ADD_ONE}),
);

export const handleGroupMemberDeleteEvent = groupHandler<GroupMember>('group_member', (member, {database}) =>
  deleteRow(database.table(GROUP_MEMBERSHIP), generateGroupAssociationId(member.group_id, member.user_id)),
);

export const handleGroupTeamAssociatedEvent = groupHandler<GroupTeam>('group_team', (link, {operator}) =>
  operator.handleGroupTeamsForTeam({teamId: link.team_id, groups: [{id: link.group_id}], ...ADD_ONE}),
);

export const handleGroupTeamDissociateEvent = groupHandler<GroupTeam>('group_team', (link, {database}) =>
  deleteRow(database.table(GROUP_TEAM), generateGroupAssociationId(link.group_id, link.team_id)),
);

/** An event that cannot be applied shows that the stored groups are out of step: they are fetched anew. */
function groupHandler<Subject extends object>(
  field: string,
  apply: (subject: Subject, server: ServerDatabase) => Promise<unknown>,
) {
  return async (serverUrl: string, event: WebSocketMessage) => {
    try {
      const subject = parseField<Subject>(event, field);
      if (subject) {
        await apply(subject, getServerDatabaseAndOperator(serverUrl));
      } else if (event.data[field]) {
        throw new Error(`"${field}" cannot be read`);
      }
    } catch (error) {
      logError(`Group WS: ${event.event}`, error);
      startDetached(refetchGroups(serverUrl, event), 'Fetching the groups anew');
    }
  };
}

/** Fails when there is no such row. */
async function deleteRow(table: {find(id: string): Promise<Model>}, id: string): Promise<void> {
  await (await table.find(id)).destroyPermanently();
}

function refetchGroups(serverUrl: string, {broadcast}: WebSocketMessage) {
  return Promise.all([
    broadcast.team_id && fetchGroupsForTeam(serverUrl, broadcast.team_id),
    broadcast.channel_id && fetchGroupsForChannel(serverUrl, broadcast.channel_id),
    broadcast.user_id && fetchGroupsForMember(serverUrl, broadcast.user_id),
  ]);
}
