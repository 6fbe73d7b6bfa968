/*
 * Stores which users belong to which groups, one row for each pair.
 */
import {QX_TABLES} from '@/constants/database';
import {string, tableSchema} from '@/database/records/columns';
import {belongsTo, model} from '@/database/records/model';

const {GROUP, GROUP_MEMBERSHIP} = QX_TABLES.SERVER;

const GroupMembershipSchema = tableSchema(GROUP_MEMBERSHIP, {
  groupId: string.indexed,
  userId: string.indexed,
});

/** Links a group to a member. The id comes from `generateGroupAssociationId`. */
export class GroupMembershipModel extends model(GroupMembershipSchema) {
  /**
   * Only the group is an association. `userId` is a plain indexed column, so the groups of a user
   * are found by its value.
   */
  static associations = {[GROUP]: belongsTo('groupId')};
}

declare module '@/database/records/tables' {
  interface Tables {
    [GROUP_MEMBERSHIP]: GroupMembershipModel;
  }
}
