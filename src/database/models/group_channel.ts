/*
 * Stores which groups belong to which channels, one row for each pair.
 */
import {QX_TABLES} from '@/constants/database';
import {string, tableSchema} from '@/database/records/columns';
import {belongsTo, model} from '@/database/records/model';

const {GROUP, GROUP_CHANNEL} = QX_TABLES.SERVER;

const GroupChannelSchema = tableSchema(GROUP_CHANNEL, {
  groupId: string.indexed,
  channelId: string.indexed,
});

/** Links a group to a channel. The id comes from `generateGroupAssociationId`. */
export class GroupChannelModel extends model(GroupChannelSchema) {
  /**
   * Only the group is an association. `channelId` is a plain indexed column, so rows for a channel
   * are found by its value.
   */
  static associations = {[GROUP]: belongsTo('groupId')};
}

declare module '@/database/records/tables' {
  interface Tables {
    [GROUP_CHANNEL]: GroupChannelModel;
  }
}
