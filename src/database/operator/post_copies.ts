// A message that the user sends is stored under its pending id, "USER:TIME", until the server's post takes its place.

import {QX_TABLES} from '@/constants/database';
import {MINUTE} from '@/constants/durations';
import type {PostModel} from '@/database/models/post';
import {getCurrentUserId} from '@/database/queries/system';
import type {Database} from '@/database/records/database';
import {name, sql} from '@/database/records/sql';
import type {RawPost} from '@/types/post';
import {hasArrayChanged} from '@/utils/lists';

import {isId} from './input';
import {prepareDeletes} from './pipeline';

const {POST} = QX_TABLES.SERVER;

/** By how much the server's time of a post may differ from the device's time of its sending. */
const LEEWAY = 2 * MINUTE;

export async function prepareDeletePendingCopies(database: Database, posts: readonly RawPost[]): Promise<PostModel[]> {
  const named = await getNamedCopies(database, posts);
  return prepareDeletes([...named, ...(await getLookalikeCopies(database, posts, named))]);
}

/**
 * The sender chooses the pending id and could name any post with it, so only the sender's own unsent copy is deleted.
 */
async function getNamedCopies(database: Database, posts: readonly RawPost[]): Promise<PostModel[]> {
  const senders = new Map<string, string>();
  for (const {id, pending_post_id, user_id} of posts) {
    if (isId(pending_post_id) && pending_post_id !== id) {
      senders.set(pending_post_id, user_id);
    }
  }
  const named = await database.table(POST).findAll([...senders.keys()]);
  return named.filter((post) => post.pendingPostId === post.id && post.userId === senders.get(post.id));
}

/**
 * A server need not keep pending ids. A message whose answer and event were both lost then comes back without one, and
 * its copy would be sent a second time. So each new post by the user replaces one copy that looks the same.
 */
async function getLookalikeCopies(database: Database, posts: readonly RawPost[], taken: PostModel[]) {
  const nameless = posts.filter((post) => !post.pending_post_id);
  const userId = nameless.length > 0 ? await getCurrentUserId(database) : '';
  const own = nameless.filter((post) => post.user_id === userId);
  const copies = own.length > 0 ? await queryCopiesOf(database, userId).fetch() : [];
  if (copies.length === 0) {
    return [];
  }
  // Post rows do not name their files, and two photos that were sent without text differ in nothing else.
  const fileIds = new Map(
    await Promise.all(copies.map(async (copy) => [copy.id, await copy.files.fetchIds()] as const)),
  );
  const hasFilesOf = (post: RawPost) => (copy: PostModel) =>
    !hasArrayChanged(fileIds.get(copy.id) ?? [], post.file_ids ?? []);
  const known = new Set((await database.table(POST).findAll(own.map(({id}) => id))).map(({id}) => id));
  const found: PostModel[] = [];
  for (const post of own.filter(({id}) => !known.has(id))) {
    const distance = (copy: PostModel) => Math.abs(copy.createAt - post.create_at);
    const alike = copies
      .filter((copy) => looksLike(copy, post) && !taken.includes(copy) && !found.includes(copy))
      .filter(hasFilesOf(post));
    found.push(...alike.sort((one, other) => distance(one) - distance(other)).slice(0, 1));
  }
  return found;
}

/** Selects a range of ids, so that SQLite reads no other posts: ";" is the character after ":". */
function queryCopiesOf(database: Database, userId: string) {
  return database.table(POST).where(sql`${name('id')} BETWEEN ${`${userId}:`} AND ${`${userId};`}`);
}

function looksLike(copy: PostModel, post: RawPost): boolean {
  return (
    copy.channelId === post.channel_id &&
    copy.rootId === post.root_id &&
    copy.message === post.message &&
    post.create_at >= copy.createAt - LEEWAY &&
    post.create_at <= Math.max(copy.createAt, copy.updateAt) + LEEWAY
  );
}
