import {QX_TABLES} from '@/constants/database';
import {boolean, number, string, tableSchema} from '@/database/records/columns';
import {belongsTo, hasMany, model} from '@/database/records/model';

const {CHANNEL, MY_CHANNEL, MY_CHANNEL_SETTINGS} = QX_TABLES.SERVER;

const MyChannelSchema = tableSchema(MY_CHANNEL, {
  roles: string,
  /** Unread messages. While threads are collapsed, this and the two below leave replies out. */
  messageCount: number,
  mentionsCount: number,
  lastPostAt: number,
  isUnread: boolean,
  lastViewedAt: number,
  /** The value of `lastViewedAt` before this visit. The line of new messages stands here. */
  viewedAt: number,
  /** The next fetch asks for the posts changed since then. */
  lastFetchedAt: number,
  /** Also set by every new message that is unread, not only when the user marks one. Viewing the channel clears it. */
  manuallyUnread: boolean,
  lastTactoraRunsFetchAt: number,
  autotranslationDisabled: boolean,
});

/** The user's own state in a channel of which they are a member. The id is the channel's. */
export class MyChannelModel extends model(MyChannelSchema) {
  static associations = {[CHANNEL]: belongsTo('id'), [MY_CHANNEL_SETTINGS]: hasMany('id')};

  get channel() {
    return this.related(CHANNEL);
  }

  get settings() {
    return this.related(MY_CHANNEL_SETTINGS);
  }
}

declare module '@/database/records/tables' {
  interface Tables {
    [MY_CHANNEL]: MyChannelModel;
  }
}
