import {QX_TABLES} from '@/constants/database';
import type {GroupModel} from '@/database/models/group';
import type {Editable} from '@/database/records/model';
import {name, sql} from '@/database/records/sql';
import type {RawGroup} from '@/types/group';

import type {HandlerArgs, PrepareOption} from './base';
import {isId, recordsIn, setGiven} from './input';
import {generateGroupAssociationId} from './keys';
import {never, prepareRecords, type RecordRules, tableOf} from './pipeline';
import {ServerDataOperatorBase} from './server_base';

const {GROUP, GROUP_CHANNEL, GROUP_MEMBERSHIP, GROUP_TEAM} = QX_TABLES.SERVER;

type AssociationTable = typeof GROUP_CHANNEL | typeof GROUP_MEMBERSHIP | typeof GROUP_TEAM;

/** `groups` is all that the channel, user or team has, unless `keepOthers`: an empty list takes them all away. */
type Associations = {groups?: ReadonlyArray<{id: string}>; keepOthers?: boolean};
type AssociationArgs<Owner extends string> = Associations & PrepareOption & Record<Owner, string>;

export class GroupHandler extends ServerDataOperatorBase {
  handleGroups({groups, prepareRecordsOnly}: HandlerArgs<'groups', RawGroup>) {
    return this.handleRecords('handleGroups', {groups}, prepareRecordsOnly, {
      tableName: GROUP,
      transformer: transformGroupRecord,
    });
  }

  handleGroupChannelsForChannel({channelId, prepareRecordsOnly, ...associations}: AssociationArgs<'channelId'>) {
    const changes = this.prepareAssociations(GROUP_CHANNEL, {channelId}, associations);
    return this.finish('handleGroupChannelsForChannel', prepareRecordsOnly, changes);
  }

  handleGroupMembershipsForMember({userId, prepareRecordsOnly, ...associations}: AssociationArgs<'userId'>) {
    const changes = this.prepareAssociations(GROUP_MEMBERSHIP, {userId}, associations);
    return this.finish('handleGroupMembershipsForMember', prepareRecordsOnly, changes);
  }

  handleGroupTeamsForTeam({teamId, prepareRecordsOnly, ...associations}: AssociationArgs<'teamId'>) {
    const changes = this.prepareAssociations(GROUP_TEAM, {teamId}, associations);
    return this.finish('handleGroupTeamsForTeam', prepareRecordsOnly, changes);
  }

  private prepareAssociations<N extends AssociationTable>(
    tableName: N,
    owner: Record<string, string>,
    {groups, keepOthers}: Associations,
  ) {
    const [[column, ownerId]] = Object.entries(owner);
    const rules: RecordRules<N, {id: string}> = {
      tableName,
      rowId: ({id}) => (isId(id) ? generateGroupAssociationId(id, ownerId) : undefined),
      transformer: (row, {id}) => Object.assign(row, owner, {groupId: id}),
      shouldUpdate: never,
    };
    const ofThisOwner = tableOf(this.database, tableName).where(sql`${name(column)} = ${ownerId}`);
    return prepareRecords(this.database, rules, recordsIn(groups, tableName), keepOthers ? undefined : ofThisOwner);
  }
}

function transformGroupRecord(row: Editable<GroupModel>, group: RawGroup) {
  row.name = group.name;
  row.displayName = group.display_name;
  setGiven(row, {memberCount: group.member_count});
}
