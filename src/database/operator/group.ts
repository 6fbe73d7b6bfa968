import {QX_TABLES} from '@/constants/database';
import type {GroupModel} from '@/database/models/group';
import type {Match} from '@/database/records/conditions';
import type {Editable} from '@/database/records/model';
import type {Tables} from '@/database/records/tables';
import type {RawGroup} from '@/types/group';

import type {HandlerArgs} from './base';
import {isId, recordsIn, setGiven} from './input';
import {generateGroupAssociationId} from './keys';
import {never, prepareRecords, type RecordRules} from './pipeline';
import {ServerDataOperatorBase} from './server_base';

const {GROUP, GROUP_CHANNEL, GROUP_MEMBERSHIP, GROUP_TEAM} = QX_TABLES.SERVER;

type AssociationTable = typeof GROUP_CHANNEL | typeof GROUP_MEMBERSHIP | typeof GROUP_TEAM;

/** `groups` is all that the channel, user or team has: an empty list takes them all away. */
type AssociationArgs<Owner extends string> = HandlerArgs<'groups', {id: string}> & Record<Owner, string>;

export class GroupHandler extends ServerDataOperatorBase {
  handleGroups({groups, prepareRecordsOnly = true}: HandlerArgs<'groups', RawGroup>) {
    return this.handleRecords('handleGroups', {groups}, prepareRecordsOnly, {
      tableName: GROUP,
      transformer: transformGroupRecord,
    });
  }

  handleGroupChannelsForChannel({channelId, groups, prepareRecordsOnly = true}: AssociationArgs<'channelId'>) {
    const changes = this.prepareAssociations(GROUP_CHANNEL, {channelId}, groups);
    return this.finish('handleGroupChannelsForChannel', prepareRecordsOnly, changes);
  }

  handleGroupMembershipsForMember({userId, groups, prepareRecordsOnly = true}: AssociationArgs<'userId'>) {
    const changes = this.prepareAssociations(GROUP_MEMBERSHIP, {userId}, groups);
    return this.finish('handleGroupMembershipsForMember', prepareRecordsOnly, changes);
  }

  handleGroupTeamsForTeam({teamId, groups, prepareRecordsOnly = true}: AssociationArgs<'teamId'>) {
    const changes = this.prepareAssociations(GROUP_TEAM, {teamId}, groups);
    return this.finish('handleGroupTeamsForTeam', prepareRecordsOnly, changes);
  }

  private prepareAssociations<N extends AssociationTable>(
    tableName: N,
    owner: Match<Tables[N]>,
    groups?: ReadonlyArray<{id: string}>,
  ) {
    const [ownerId] = Object.values(owner);
    const rules: RecordRules<N, {id: string}> = {
      tableName,
      rowId: ({id}) => (isId(id) && isId(ownerId) ? generateGroupAssociationId(id, ownerId) : undefined),
      transformer: (row, {id}) => Object.assign(row, owner, {groupId: id}),
      shouldUpdate: never,
    };
    const ofThisOwner = this.database.table(tableName).where(owner);
    return prepareRecords(this.database, rules, recordsIn(groups, tableName), ofThisOwner);
  }
}

function transformGroupRecord(row: Editable<GroupModel>, group: RawGroup) {
  row.name = group.name;
  row.displayName = group.display_name;
  setGiven(row, {memberCount: group.member_count});
}
