/*
 * Stores the notification settings of the channels that the user is in, apart from the rest of the
 * user's state there.
 */
import {QX_TABLES} from '@/constants/database';
import {json, tableSchema} from '@/database/records/columns';
import {belongsTo, model} from '@/database/records/model';
import type {ChannelNotifyProps} from '@/types/channel';

import {recordOrEmpty} from './sanitisers';

const {MY_CHANNEL, MY_CHANNEL_SETTINGS} = QX_TABLES.SERVER;

/**
 * Unlike the nullable JSON columns of other tables, this one is not optional, so its readers get a
 * record without checking for null.
 */
const MyChannelSettingsSchema = tableSchema(MY_CHANNEL_SETTINGS, {
  notifyProps: json(recordOrEmpty<ChannelNotifyProps>),
});

/** The user's notification settings for a channel. The id is the channel's. */
export class MyChannelSettingsModel extends model(MyChannelSettingsSchema) {
  /**
   * Both rows carry the channel's id, so `id` itself serves as the foreign key.
   */
  static associations = {[MY_CHANNEL]: belongsTo('id')};

  get myChannel() {
    return this.related(MY_CHANNEL);
  }
}

declare module '@/database/records/tables' {
  interface Tables {
    [MY_CHANNEL_SETTINGS]: MyChannelSettingsModel;
  }
}
