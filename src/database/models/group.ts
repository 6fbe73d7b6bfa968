/*
 * Stores the user groups, whose channels, members and teams are tied to them by rows in three link
 * tables.
 */
import {QX_TABLES} from '@/constants/database';
import {number, string, tableSchema} from '@/database/records/columns';
import {hasMany, model} from '@/database/records/model';

const {GROUP, GROUP_CHANNEL, GROUP_MEMBERSHIP, GROUP_TEAM} = QX_TABLES.SERVER;

/**
 * `memberCount` is a stored number, not a count of the membership rows, so changing those rows
 * does not change it.
 */
const GroupSchema = tableSchema(GROUP, {
  name: string.indexed,
  displayName: string,
  memberCount: number,
});

/** A group of users that can be mentioned by its name. */
export class GroupModel extends model(GroupSchema) {
  static associations = {
    [GROUP_CHANNEL]: hasMany('groupId'),
    [GROUP_MEMBERSHIP]: hasMany('groupId'),
    [GROUP_TEAM]: hasMany('groupId'),
  };
}

declare module '@/database/records/tables' {
  interface Tables {
    [GROUP]: GroupModel;
  }
}
