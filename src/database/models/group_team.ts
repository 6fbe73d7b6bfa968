/*
 * Stores which groups belong to which teams, one row for each pair.
 */
import {QX_TABLES} from '@/constants/database';
import {string, tableSchema} from '@/database/records/columns';
import {belongsTo, model} from '@/database/records/model';

const {GROUP, GROUP_TEAM} = QX_TABLES.SERVER;

const GroupTeamSchema = tableSchema(GROUP_TEAM, {
  groupId: string.indexed,
  teamId: string.indexed,
});

/** Links a group to a team. The id comes from `generateGroupAssociationId`. */
export class GroupTeamModel extends model(GroupTeamSchema) {
  /**
   * Only the group is an association. `teamId` is a plain indexed column, so rows for a team are
   * found by its value.
   */
  static associations = {[GROUP]: belongsTo('groupId')};
}

declare module '@/database/records/tables' {
  interface Tables {
    [GROUP_TEAM]: GroupTeamModel;
  }
}
