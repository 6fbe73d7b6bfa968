import {QX_TABLES} from '@/constants/database';
import {number, string, tableSchema} from '@/database/records/columns';
import {belongsTo, model} from '@/database/records/model';

const {POST, POSTS_IN_THREAD} = QX_TABLES.SERVER;

const PostInThreadSchema = tableSchema(POSTS_IN_THREAD, {
  rootId: string.indexed,
  earliest: number,
  latest: number,
});

/** A chunk: a stretch of a thread that has been loaded without gaps, by creation times, both ends included. */
export class PostsInThreadModel extends model(PostInThreadSchema) {
  static associations = {[POST]: belongsTo('rootId')};
}

declare module '@/database/records/tables' {
  interface Tables {
    [POSTS_IN_THREAD]: PostsInThreadModel;
  }
}
