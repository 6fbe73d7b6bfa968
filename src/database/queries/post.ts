import {distinctUntilChanged, map, type Observable, pairwise} from 'rxjs';

import {QX_TABLES} from '@/constants/database';
import {PostTypes} from '@/constants/post';
import type {PostModel} from '@/database/models/post';
import type {PostsInChannelModel} from '@/database/models/posts_in_channel';
import {between, noneOf, not, oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import type {Query} from '@/database/records/query';
import {name, sql} from '@/database/records/sql';

import {getIsCRTEnabled} from './collapsed_threads';
import {findOrNothing} from './find';
import {queryGroupsByNames} from './group';
import {observeUser, queryUsersByUsername} from './user';

const {POST, POSTS_IN_CHANNEL, POSTS_IN_THREAD, USER} = QX_TABLES.SERVER;

type Direction = 'asc' | 'desc';

export function getPostById(database: Database, postId: string): Promise<PostModel | undefined> {
  return findOrNothing(database, POST, postId);
}

/** The message that was sent under this pending id: its unsent copy, or the server's post that has replaced it. */
export function getPostByPendingId(database: Database, channelId: string, pendingPostId: string) {
  return database.table(POST).where({channelId, pendingPostId}).fetchFirst();
}

export function observePost(database: Database, postId: string): Observable<PostModel | undefined> {
  return database.table(POST).where({id: postId}).observeFirst();
}

/** Tells when a post that was stored is deleted or burns. An own message that arrives gets another id, and is not gone. */
export function observeLossOfPost(database: Database, postId: string): Observable<boolean> {
  return observePost(database, postId).pipe(
    map((post) => Boolean(post && !post.deleteAt && post.pendingPostId !== post.id)),
    distinctUntilChanged(),
    pairwise(),
    map(([wasThere]) => wasThere),
  );
}

export function observePostAuthor(database: Database, post: PostModel) {
  return observeUser(database, post.userId);
}

export function queryPostsById(database: Database, postIds: readonly string[], sort?: Direction) {
  const posts = database.table(POST).where({id: oneOf(postIds)});
  return sort ? posts.sortBy('createAt', sort) : posts;
}

export function queryNewestPost(database: Database, channelId: string) {
  return database.table(POST).where({channelId}).sortBy('createAt', 'desc').take(1);
}

export function queryPostsByType(database: Database, type: string) {
  return database.table(POST).where({type});
}

export function queryPostReplies(database: Database, rootId: string) {
  return database.table(POST).where({rootId, deleteAt: 0});
}

function queryPinnedPostsInChannel(database: Database, channelId: string) {
  return database.table(POST).where({channelId, isPinned: true}).sortBy('createAt', 'desc');
}

export function observePinnedPostsInChannel(database: Database, channelId: string): Observable<PostModel[]> {
  return queryPinnedPostsInChannel(database, channelId).observe();
}

/** The channel's chunks, newest first. A chunk is a stretch of time of which every post is stored. */
export function queryPostsInChannel(database: Database, channelId: string) {
  return database.table(POSTS_IN_CHANNEL).where({channelId}).sortBy('latest', 'desc');
}

/** The thread's chunks, newest first. */
export function queryPostsInThread(database: Database, rootId: string) {
  return database.table(POSTS_IN_THREAD).where({rootId}).sortBy('latest', 'desc');
}

/** The posts of one of the channel's chunks, newest first. */
export function queryPostsChunk(database: Database, channelId: string, earliest: number, latest: number) {
  return database
    .table(POST)
    .where({channelId, createAt: between(earliest, latest), deleteAt: 0})
    .sortBy('createAt', 'desc');
}

/** The channel's posts whose author is not stored. */
export function queryPostsOfStrangers(database: Database, channelId: string) {
  const isStranger = sql`${name('userId')} NOT IN (SELECT ${name('id')} FROM ${name(USER)})`;
  return database.table(POST).where({channelId, userId: not('')}, isStranger);
}

/** Leaves out messages that were not sent yet. */
export function whereSent(posts: Query<PostModel>) {
  return posts.where({}, sql`${name('pendingPostId')} != ${name('id')}`);
}

/** Leaves out what exists on this device alone: unsent messages and ephemeral posts. */
export function whereFromServer(posts: Query<PostModel>) {
  const ephemeral = [PostTypes.EPHEMERAL, PostTypes.EPHEMERAL_ADD_TO_CHANNEL];
  return whereSent(posts.where({type: noneOf<string>(ephemeral)}));
}

/** The first post of a chunk that came from the server. It may have been deleted since. */
export function getFirstFromServer(database: Database, {channelId, earliest, latest}: PostsInChannelModel) {
  const posts = database.table(POST).where({channelId, createAt: between(earliest, latest)});
  return whereFromServer(posts).sortBy('createAt', 'asc').fetchFirst();
}

/** Loads the channel's whole newest chunk, which can be very many posts. `queryPostsChunk` can count or limit them. */
export async function getRecentPostsInChannel(database: Database, channelId: string) {
  const chunk = await queryPostsInChannel(database, channelId).fetchFirst();
  return chunk ? queryPostsChunk(database, channelId, chunk.earliest, chunk.latest).fetch() : [];
}

/** The last message from the server that the channel shows, up to the time `until`. */
export async function getLatestInChannel(
  database: Database,
  channelId: string,
  until = Infinity,
): Promise<PostModel | undefined> {
  const chunk = await queryPostsInChannel(database, channelId).fetchFirst();
  if (!chunk) {
    return undefined;
  }
  const posts = whereFromServer(queryPostsChunk(database, channelId, chunk.earliest, Math.min(chunk.latest, until)));
  return ((await getIsCRTEnabled(database)) ? posts.where({rootId: ''}) : posts).fetchFirst();
}

/** The last reply from the server that is stored, or the thread's root. */
export async function getLatestInThread(database: Database, rootId: string): Promise<PostModel | undefined> {
  const replies = whereFromServer(queryPostReplies(database, rootId));
  return (await replies.sortBy('createAt', 'desc').fetchFirst()) ?? getPostById(database, rootId);
}

/** How many people the names reach, given without their "@". A group counts with all its members. */
export async function countUsersFromMentions(database: Database, names: readonly string[]): Promise<number> {
  const [groups, userCount] = await Promise.all([
    queryGroupsByNames(database, names).fetch(),
    queryUsersByUsername(database, names).fetchCount(),
  ]);
  return groups.reduce((count, group) => count + group.memberCount, userCount);
}
