import {QX_TABLES} from '@/constants/database';
import {boolean, json, number, string, tableSchema} from '@/database/records/columns';
import {has, oneOf} from '@/database/records/conditions';
import {belongsTo, hasMany, model, type Model} from '@/database/records/model';
import type {Query} from '@/database/records/query';
import type {PostMetadata, PostProps, RawPost} from '@/types/post';
import {settled} from '@/utils/promises';

import {prepareRepliesOfDeletedThreads} from './returned_drafts';
import {recordOrNull} from './sanitisers';

const {CHANNEL, DRAFT, FILE, POST, POSTS_IN_THREAD, REACTION, THREAD, THREADS_IN_TEAM, THREAD_PARTICIPANT, USER} =
  QX_TABLES.SERVER;

const PostSchema = tableSchema(
  POST,
  {
    channelId: string,
    createAt: number,
    deleteAt: number,
    updateAt: number,
    editAt: number,
    isPinned: boolean,
    message: string,
    /** The text as it was typed, when the server has changed it; else empty. */
    messageSource: string,
    /** Without files, reactions and emoji, which have tables of their own. Null when nothing else is in it. */
    metadata: json(recordOrNull<PostMetadata>).optional,
    originalId: string,
    pendingPostId: string,
    previousPostId: string,
    /** Empty for a root post. */
    rootId: string.indexed,
    type: string.indexed,
    userId: string,
    /** Null once the post is deleted. */
    props: json(recordOrNull<PostProps>).optional,
  },
  [['channelId', 'createAt']],
);

/** A message. One that the user has just sent has its pending id as its id until the server answers. */
export class PostModel extends model(PostSchema) {
  static associations = {
    [CHANNEL]: belongsTo('channelId'),
    [USER]: belongsTo('userId'),
    [DRAFT]: hasMany('rootId'),
    [FILE]: hasMany('postId'),
    [POSTS_IN_THREAD]: hasMany('rootId'),
    [REACTION]: hasMany('postId'),
    [THREAD]: hasMany('id'),
  };

  get files() {
    return this.related(FILE);
  }

  get reactions() {
    return this.related(REACTION);
  }

  get author() {
    return this.related(USER);
  }

  get channel() {
    return this.related(CHANNEL);
  }

  get thread() {
    return this.related(THREAD);
  }

  get drafts() {
    return this.related(DRAFT);
  }

  get root(): Query<PostModel> {
    return this.database.table(POST).where({id: this.rootId});
  }

  /** The newest chunk of the thread that this post begins or belongs to. */
  get postsInThread() {
    return this.database
      .table(POSTS_IN_THREAD)
      .where({rootId: this.rootId || this.id})
      .sortBy('latest', 'desc')
      .take(1);
  }

  /** Whether any replies of its thread are loaded. A reply whose root is not stored has none. */
  async hasReplies(): Promise<boolean> {
    const chunk = await this.postsInThread.where(has(this.database.table(POST))).fetchFirst();
    return chunk !== undefined;
  }

  async toApi(): Promise<RawPost> {
    const fileIds = await this.files.fetchIds();
    return {
      id: this.id,
      create_at: this.createAt,
      update_at: this.updateAt,
      edit_at: this.editAt,
      delete_at: this.deleteAt,
      is_pinned: this.isPinned,
      user_id: this.userId,
      channel_id: this.channelId,
      root_id: this.rootId,
      original_id: this.originalId,
      message: this.message,
      message_source: this.messageSource,
      type: this.type,
      props: this.props ?? {},
      pending_post_id: this.pendingPostId,
      file_ids: fileIds,
      metadata: this.metadata ?? {},
      hashtags: '',
      reply_count: 0,
    };
  }

  override async destroyPermanently(): Promise<void> {
    await this.database.write(await prepareDeletePosts([this]));
  }
}

/**
 * Prepares the deletion of posts of one database and of all rows that belong to them, except in tables that cannot be
 * read. Use `keepUnsent` when the server still has the posts: then messages that are pending or have failed are kept.
 */
export async function prepareDeletePosts(posts: readonly PostModel[], {keepUnsent = false} = {}): Promise<Model[]> {
  const doomed = keepUnsent ? posts.filter((post) => post.pendingPostId !== post.id) : posts;
  if (doomed.length === 0) {
    return [];
  }
  const {database} = doomed[0];
  const ids = oneOf(doomed.map((post) => post.id));
  const dependants = await settled<Model[]>([
    database.table(FILE).where({postId: ids}).fetch(),
    database.table(REACTION).where({postId: ids}).fetch(),
    database.table(POSTS_IN_THREAD).where({rootId: ids}).fetch(),
    database.table(THREAD_PARTICIPANT).where({threadId: ids}).fetch(),
    database.table(THREADS_IN_TEAM).where({threadId: ids}).fetch(),
    database.table(THREAD).where({id: ids}).fetch(),
  ]);
  const deletions = [...doomed, ...dependants.flat()].map((row) => row.prepareDestroyPermanently());
  return keepUnsent ? deletions : [...deletions, ...(await prepareRepliesOfDeletedThreads(database, doomed))];
}

declare module '@/database/records/tables' {
  interface Tables {
    [POST]: PostModel;
  }
}
