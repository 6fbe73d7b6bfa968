import {QX_TABLES} from '@/constants/database';
import {number, string, tableSchema} from '@/database/records/columns';
import {belongsTo, model} from '@/database/records/model';

const {CHANNEL, POSTS_IN_CHANNEL} = QX_TABLES.SERVER;

const PostsInChannelSchema = tableSchema(POSTS_IN_CHANNEL, {
  channelId: string.indexed,
  earliest: number,
  latest: number,
});

/** A chunk: a stretch of a channel that has been loaded without gaps, by creation times, both ends included. */
export class PostsInChannelModel extends model(PostsInChannelSchema) {
  static associations = {[CHANNEL]: belongsTo('channelId')};
}

declare module '@/database/records/tables' {
  interface Tables {
    [POSTS_IN_CHANNEL]: PostsInChannelModel;
  }
}
