import {QX_TABLES} from '@/constants/database';
import {boolean, number, tableSchema} from '@/database/records/columns';
import {belongsTo, hasMany, model} from '@/database/records/model';

const {POST, THREAD, THREADS_IN_TEAM, THREAD_PARTICIPANT} = QX_TABLES.SERVER;

const ThreadSchema = tableSchema(THREAD, {
  /** Without replies, the root post's creation time. */
  lastReplyAt: number,
  lastViewedAt: number,
  replyCount: number,
  isFollowing: boolean.indexed,
  unreadReplies: number,
  unreadMentions: number,
  /** The value of `lastViewedAt` before this visit. The line of new replies stands here. */
  viewedAt: number,
  lastFetchedAt: number,
});

/** The state of the replies to a post. The id is that of the root post. */
export class ThreadModel extends model(ThreadSchema) {
  static associations = {
    [POST]: belongsTo('id'),
    [THREADS_IN_TEAM]: hasMany('threadId'),
    [THREAD_PARTICIPANT]: hasMany('threadId'),
  };

  get participants() {
    return this.related(THREAD_PARTICIPANT);
  }

  get threadsInTeam() {
    return this.related(THREADS_IN_TEAM);
  }
}

declare module '@/database/records/tables' {
  interface Tables {
    [THREAD]: ThreadModel;
  }
}
