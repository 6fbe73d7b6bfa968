import type {Observable} from 'rxjs';

import {QX_TABLES} from '@/constants/database';
import {PostTypes} from '@/constants/post';
import type {PostModel} from '@/database/models/post';
import {between, has, noneOf, oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import type {Query} from '@/database/records/query';
import {name, sql} from '@/database/records/sql';

import {findOrNothing} from './find';
import {queryGroupsByNames} from './group';
import {observeUser, queryUsersByUsername} from './user';

const {POST, POSTS_IN_CHANNEL, POSTS_IN_THREAD} = QX_TABLES.SERVER;

type Direction = 'asc' | 'desc';

export function getPostById(database: Database, postId: string): Promise<PostModel | undefined> {
  return findOrNothing(database, POST, postId);
}

export function observePost(database: Database, postId: string): Observable<PostModel | undefined> {
  return database.table(POST).where({id: postId}).observeFirst();
}

export function observePostAuthor(database: Database, post: PostModel) {
  return observeUser(database, post.userId);
}

export function queryPostsById(database: Database, postIds: readonly string[], sort?: Direction) {
  return byCreation(database.table(POST).where({id: oneOf(postIds)}), sort);
}

export function queryPostsByType(database: Database, type: string) {
  return database.table(POST).where({type});
}

export function queryPostReplies(database: Database, rootId: string, excludeDeleted = true) {
  return database.table(POST).where({rootId, ...(excludeDeleted && {deleteAt: 0})});
}

/** An empty `rootId` selects root posts; an empty user or channel selects any. */
export function queryPostsBetween(
  database: Database,
  earliest: number,
  latest: number,
  sort?: Direction,
  userId?: string,
  channelId?: string,
  rootId?: string,
) {
  const posts = database.table(POST).where({
    createAt: between(earliest, latest),
    ...(userId && {userId}),
    ...(channelId && {channelId}),
    ...(rootId !== undefined && {rootId}),
  });
  return byCreation(posts, sort);
}

export function queryPinnedPostsInChannel(database: Database, channelId: string) {
  return database.table(POST).where({channelId, isPinned: true}).sortBy('createAt', 'desc');
}

export function observePinnedPostsInChannel(database: Database, channelId: string): Observable<PostModel[]> {
  return queryPinnedPostsInChannel(database, channelId).observe();
}

/** The channel's chunks, newest first. A chunk is a stretch of time of which every post is stored. */
export function queryPostsInChannel(database: Database, channelId: string) {
  return database.table(POSTS_IN_CHANNEL).where({channelId}).sortBy('latest', 'desc');
}

/** The thread's chunks. Without `includeDeleted` it has them only while its root is stored and not deleted. */
export function queryPostsInThread(database: Database, rootId: string, sorted = false, includeDeleted = false) {
  const all = database.table(POSTS_IN_THREAD).where({rootId});
  const chunks = includeDeleted ? all : all.where(has(database.table(POST).where({id: rootId, deleteAt: 0})));
  return sorted ? chunks.sortBy('latest', 'desc') : chunks;
}

/** The posts of one chunk, newest first. `id` is the channel's, or the root post's when `inThread`. */
export function queryPostsChunk(
  database: Database,
  id: string,
  earliest: number,
  latest: number,
  inThread = false,
  includeDeleted = false,
  limit = 0,
) {
  const posts = database
    .table(POST)
    .where(inThread ? {rootId: id} : {channelId: id}, {
      createAt: between(earliest, latest),
      ...(!includeDeleted && {deleteAt: 0}),
    })
    .sortBy('createAt', 'desc');
  return limit ? posts.take(limit) : posts;
}

/** Leaves out what exists on this device alone: unsent messages and ephemeral posts. */
export function whereFromServer(posts: Query<PostModel>) {
  const ephemeral = [PostTypes.EPHEMERAL, PostTypes.EPHEMERAL_ADD_TO_CHANNEL];
  return posts.where({type: noneOf<string>(ephemeral)}, sql`${name('pendingPostId')} != ${name('id')}`);
}

/** All posts of the channel's newest chunk, which can be very many: `queryPostsChunk` can count them or take a few. */
export async function getRecentPostsInChannel(database: Database, channelId: string, includeDeleted = false) {
  const chunk = await queryPostsInChannel(database, channelId).fetchFirst();
  return chunk ? queryPostsChunk(database, channelId, chunk.earliest, chunk.latest, false, includeDeleted).fetch() : [];
}

/** How many people the names reach, given without their "@". A group counts with all its members. */
export async function countUsersFromMentions(database: Database, names: readonly string[]): Promise<number> {
  const [groups, userCount] = await Promise.all([
    queryGroupsByNames(database, names).fetch(),
    queryUsersByUsername(database, names).fetchCount(),
  ]);
  return groups.reduce((count, group) => count + group.memberCount, userCount);
}

function byCreation(posts: Query<PostModel>, direction?: Direction) {
  return direction ? posts.sortBy('createAt', direction) : posts;
}
