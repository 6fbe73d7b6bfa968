import {QX_TABLES} from '@/constants/database';
import {boolean, string, tableSchema} from '@/database/records/columns';
import {belongsTo, model} from '@/database/records/model';

const {CHANNEL, CHANNEL_MEMBERSHIP, USER} = QX_TABLES.SERVER;

const ChannelMembershipSchema = tableSchema(CHANNEL_MEMBERSHIP, {
  channelId: string.indexed,
  userId: string.indexed,
  schemeAdmin: boolean,
});

/** Somebody's membership of a channel. The id is the channel's, a hyphen and the user's. */
export class ChannelMembershipModel extends model(ChannelMembershipSchema) {
  static associations = {[CHANNEL]: belongsTo('channelId'), [USER]: belongsTo('userId')};
}

declare module '@/database/records/tables' {
  interface Tables {
    [CHANNEL_MEMBERSHIP]: ChannelMembershipModel;
  }
}
