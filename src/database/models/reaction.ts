import {QX_TABLES} from '@/constants/database';
import {number, string, tableSchema} from '@/database/records/columns';
import {belongsTo, model} from '@/database/records/model';

const {POST, REACTION, USER} = QX_TABLES.SERVER;

const ReactionSchema = tableSchema(REACTION, {
  userId: string,
  postId: string.indexed,
  emojiName: string,
  createAt: number,
});

/** The id joins post id, user id and emoji name by hyphens, so that an answer and its event make one row. */
export class ReactionModel extends model(ReactionSchema) {
  static associations = {[POST]: belongsTo('postId'), [USER]: belongsTo('userId')};
}

declare module '@/database/records/tables' {
  interface Tables {
    [REACTION]: ReactionModel;
  }
}
