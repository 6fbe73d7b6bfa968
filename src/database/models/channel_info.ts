import {QX_TABLES} from '@/constants/database';
import {number, string, tableSchema} from '@/database/records/columns';
import {belongsTo, model} from '@/database/records/model';

const {CHANNEL, CHANNEL_INFO} = QX_TABLES.SERVER;

const ChannelInfoSchema = tableSchema(CHANNEL_INFO, {
  guestCount: number,
  header: string,
  memberCount: number,
  pinnedPostCount: number,
  filesCount: number,
  purpose: string,
});

/** The counts and texts of a channel that change often. The id is the channel's. */
export class ChannelInfoModel extends model(ChannelInfoSchema) {
  static associations = {[CHANNEL]: belongsTo('id')};
}

declare module '@/database/records/tables' {
  interface Tables {
    [CHANNEL_INFO]: ChannelInfoModel;
  }
}
