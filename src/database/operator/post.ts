import type {PostsActionType} from '@/constants/action_type';
import {QX_TABLES} from '@/constants/database';
import {type PostModel, prepareDeletePosts} from '@/database/models/post';
import {whereFromServer} from '@/database/queries/post';
import {noneOf, oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import type {Editable, Model} from '@/database/records/model';
import type {RawPost} from '@/types/post';
import {isBoRPost, isUnrevealedBoRPost} from '@/utils/burn_on_read';

import type {HandlerArgs} from './base';
import {isId, keepStorable, received} from './input';
import {collectModels} from './models';
import {hasDeleteTime, prepareRecords, type RecordRules} from './pipeline';
import {handlePostsInChannel, handlePostsInThread} from './post_chunks';
import {prepareDeletePendingCopies} from './post_copies';
import {ownMetadata, prepareMetadataRows, withParsedMetadata} from './post_metadata';
import {prepareDeleteQuotes} from './quotes';
import {ServerDataOperatorBase} from './server_base';

const {POST} = QX_TABLES.SERVER;

type PostsArgs = HandlerArgs<'posts', RawPost> & {
  /** How the posts relate to the chunks of their channel and threads. The empty string leaves those alone. */
  actionType: PostsActionType | '';
  /** Newest first. Only the posts named here count for the channel's chunks. */
  order?: readonly string[];
  /** The post just before the oldest one in `order`. */
  previousPostId?: string;
};

export class PostHandler extends ServerDataOperatorBase {
  /**
   * Stores posts with all that hangs on them. Those that were deleted on the server are removed at once, in a write
   * of their own, whatever `prepareRecordsOnly` says.
   */
  async handlePosts({
    actionType,
    order = [],
    posts,
    previousPostId = '',
    prepareRecordsOnly,
  }: PostsArgs): Promise<Model[]> {
    const {database} = this;
    const given = newestVersions(keepStorable(received('handlePosts', {posts}), POST, isStorable));
    const deleted = given.filter(hasDeleteTime);
    this.noteDeletedPosts(deleted.map(({id}) => id));
    const live = given.filter((post) => isUnsentCopy(post) || !this.isPostDeleted(post)).map(withParsedMetadata);
    const previousIds = createPostsChain(order, previousPostId);
    const listed = given.filter(({id}) => previousIds.has(id));

    await destroyPosts(database, deleted);
    const current = await withoutOutdated(database, live);
    const changes = collectModels(database, [
      prepareRecords(database, postRules(previousIds), live),
      prepareDeletePendingCopies(database, given),
      prepareMetadataRows(
        database,
        current.map((post) => (previousIds.has(post.id) ? withAllReactions(post) : post)),
      ),
      handlePostsInChannel(database, listed, actionType),
      handlePostsInThread(database, given, actionType),
    ]);
    return this.finish('handlePosts', prepareRecordsOnly, changes);
  }
}

/** A post without channel or time has no place in any list. */
function isStorable(post: RawPost): boolean {
  const hasPlace = typeof post.channel_id === 'string' && Number.isFinite(post.create_at);
  return isId(post.id) && (hasDeleteTime(post) || (!post.delete_at && hasPlace));
}

/** The server leaves out empty lists, so a changed post without reactions may have lost its last one. */
function withAllReactions(post: RawPost): RawPost {
  return post.metadata && post.update_at > post.create_at
    ? {...post, metadata: {reactions: [], ...post.metadata}}
    : post;
}

/** An answer that comes late may hold an older version than the stored one, with reactions and files of that time. */
async function withoutOutdated(database: Database, posts: readonly RawPost[]): Promise<RawPost[]> {
  const stored = await database.table(POST).findAll(posts.map(({id}) => id));
  const updateTimes = new Map(stored.map(({id, updateAt}) => [id, updateAt]));
  return posts.filter(({id, update_at}) => !(update_at < (updateTimes.get(id) ?? 0)));
}

/**
 * Whether this is our copy of an unsent message. It is stored even in a deleted thread: its text becomes a draft when
 * the server refuses it.
 */
function isUnsentCopy({id, pending_post_id}: RawPost): boolean {
  return id === pending_post_id;
}

function newestVersions(posts: readonly RawPost[]): RawPost[] {
  const byId = new Map<string, RawPost>();
  for (const post of posts) {
    const other = byId.get(post.id);
    byId.set(post.id, other && other.update_at > post.update_at ? other : post);
  }
  return [...byId.values()];
}

/** For each id of `order`, the id of the next older post. */
function createPostsChain(order: readonly string[] | null, previousPostId: string): Map<string, string> {
  return new Map(order?.map((id, place) => [id, order[place + 1] ?? previousPostId]));
}

async function destroyPosts(database: Database, posts: readonly RawPost[]) {
  if (posts.length > 0) {
    const ids = posts.map(({id}) => id);
    const stored = await prepareDeletePosts(await database.table(POST).findAll(ids));
    await database.write([...stored, ...(await prepareDeleteTraces(database, ids))]);
  }
}

/**
 * Prepares what goes with posts that the server has deleted: their replies, of which it says nothing, and all quotes.
 * The user's unsent replies are none of the server's yet.
 */
export async function prepareDeleteTraces(database: Database, postIds: readonly string[]): Promise<Model[]> {
  const replies = database.table(POST).where({rootId: oneOf(postIds), id: noneOf(postIds)});
  const sent = await whereFromServer(replies).fetch();
  const goneIds = [...postIds, ...sent.map(({id}) => id)];
  return [...(await prepareDeletePosts(sent)), ...(await prepareDeleteQuotes(database, goneIds))];
}

function postRules(previousIds: ReadonlyMap<string, string>): RecordRules<typeof POST, RawPost> {
  return {
    tableName: POST,
    transformer: (row, post) => transformPostRecord(row, post, previousIds.get(post.id)),
    // A deleted post keeps its row, marked as deleted, until the user leaves the list. A late edit must not revive it.
    shouldUpdate: (stored, post) =>
      stored.deleteAt === 0 && (post.update_at > stored.updateAt || shouldUpdateForBoRPost(stored, post)),
  };
}

/** The server keeps the `update_at` of a burn-on-read post when somebody reveals it. */
function shouldUpdateForBoRPost(stored: PostModel, post: RawPost): boolean {
  if (!isBoRPost(stored) || !isBoRPost(post)) {
    return false;
  }
  return (
    (isUnrevealedBoRPost(stored) && !isUnrevealedBoRPost(post)) ||
    (stored.metadata?.expire_at === undefined && post.metadata?.expire_at !== undefined) ||
    (stored.metadata?.recipients?.length ?? 0) !== (post.metadata?.recipients?.length ?? 0)
  );
}

function transformPostRecord(row: Editable<PostModel>, post: RawPost, previousId = '') {
  row.channelId = post.channel_id;
  row.createAt = post.create_at;
  row.deleteAt = 0;
  row.editAt = post.edit_at;
  row.updateAt = post.update_at;
  row.isPinned = Boolean(post.is_pinned);
  row.message = post.message;
  row.messageSource = post.message_source ?? '';
  row.userId = post.user_id;
  row.originalId = post.original_id ?? '';
  row.pendingPostId = post.pending_post_id ?? '';
  row.previousPostId = post.prev_post_id ?? previousId;
  row.rootId = post.root_id;
  row.type = post.type;
  row.props = post.props ?? {};
  if (post.metadata) {
    row.metadata = ownMetadata(post.metadata);
  }
}
