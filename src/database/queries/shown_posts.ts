import {combineLatest, distinctUntilChanged, map, type Observable, of, switchMap} from 'rxjs';

import {QX_TABLES} from '@/constants/database';
import type {PostModel} from '@/database/models/post';
import {anyOf, atLeast, between, has} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import type {Model} from '@/database/records/model';
import {name, sql} from '@/database/records/sql';
import {isFromWebhook} from '@/utils/post';

import {observeCount} from './count';
import {observePost, queryPostReplies, queryPostsInChannel, queryPostsInThread} from './post';

const {POST, POSTS_IN_CHANNEL, POSTS_IN_THREAD} = QX_TABLES.SERVER;

/** All posts after `anchor` and `depth` posts up to it: new posts push no old one out. */
type PostWindow = {anchor: number; depth: number};

/**
 * The window's part of the channel's newest chunk, with the unsent posts on either side of the chunk; newest first.
 * It is one statement, so that a sent post takes the place of its pending one in one step.
 */
export function queryShownPosts(
  database: Database,
  channelId: string,
  {anchor, depth, rootsOnly = false}: PostWindow & {rootsOnly?: boolean},
) {
  const createAt = name('createAt');
  const inChannel = sql`${name('channelId')} = ${channelId}`;
  // The plus keeps SQLite from walking the index of all root posts instead of the channel's.
  const isListed = rootsOnly ? sql`${inChannel} AND +${name('rootId')} = ''` : inChannel;
  const ofChunk = (edge: 'earliest' | 'latest') =>
    sql`(SELECT ${name(edge)} FROM ${name(POSTS_IN_CHANNEL)} WHERE ${inChannel} ORDER BY ${name('latest')} DESC LIMIT 1)`;
  const deepest = sql`(SELECT ${createAt} FROM ${name(POST)} WHERE ${isListed} AND ${createAt} <= ${anchor}
    ORDER BY ${createAt} DESC LIMIT 1 OFFSET ${depth - 1})`;

  return database
    .table(POST)
    .where(
      isListed,
      sql`${createAt} >= ifnull(${deepest}, 0)`,
      sql`(${createAt} BETWEEN ${ofChunk('earliest')} AND ${ofChunk('latest')}
        OR ${name('pendingPostId')} = ${name('id')})`,
    )
    .sortBy('createAt', 'desc');
}

/** The replies from the start of the thread's newest chunk on, unsent ones included; newest first. */
export function observeShownReplies(database: Database, rootId: string): Observable<PostModel[]> {
  return queryPostsInThread(database, rootId)
    .observe(['earliest', 'latest'])
    .pipe(
      map((chunks) => chunks.at(0)?.earliest ?? 0),
      distinctUntilChanged(),
      switchMap((earliest) =>
        queryPostReplies(database, rootId)
          .where(sql`(${name('createAt')} >= ${earliest} OR ${name('pendingPostId')} = ${name('id')})`)
          .sortBy('createAt', 'desc')
          .observe(),
      ),
    );
}

/**
 * Which stored posts surround this one without a gap, newest first. A post that was found or saved may stand alone.
 * With collapsed threads a reply is among its thread, root included, and a root among roots.
 */
export async function getIdsAround(
  database: Database,
  {channelId, rootId, createAt}: PostModel,
  isCRTEnabled: boolean,
): Promise<string[]> {
  const isThread = isCRTEnabled && rootId !== '';
  const query = isThread ? queryPostsInThread(database, rootId) : queryPostsInChannel(database, channelId);
  const chunk = (await query.fetch()).find(({earliest, latest}) => earliest <= createAt && createAt <= latest);
  const stretch = between(chunk?.earliest ?? createAt, chunk?.latest ?? createAt);
  const near = {channelId, createAt: stretch, ...(isCRTEnabled && {rootId})};
  return database
    .table(POST)
    .where(isThread ? anyOf(near, {id: rootId}) : near)
    .sortBy('createAt', 'desc')
    .fetchIds();
}

/** The loaded chunks of the post's thread. A reply whose root is not stored has none. */
export function observeLoadedThread(database: Database, {id, rootId}: PostModel): Observable<Model[]> {
  const chunks = database.table(POSTS_IN_THREAD).where({rootId: rootId || id});
  // Without the id of the root post, each post that is stored would make every row on the screen ask again.
  return (rootId ? chunks.where(has(database.table(POST).where({id: rootId}))) : chunks).observe();
}

/** Whether the user has asked to be told of this reply: `comments` is their setting for replies. */
export function observeIsReplyOfInterest(
  database: Database,
  reply: PostModel,
  {id: userId, comments}: {id: string; comments: string},
): Observable<boolean> {
  if (!['any', 'root'].includes(comments) || (reply.userId === userId && !isFromWebhook(reply))) {
    return of(false);
  }
  const countOwnReplies = ({earliest}: {earliest: number}) =>
    observeCount(database.table(POST).where({rootId: reply.rootId, userId, createAt: atLeast(earliest)}));

  return combineLatest([reply.postsInThread.observeFirst(), observePost(database, reply.rootId)]).pipe(
    switchMap(([chunk, root]) => {
      if (!chunk || root?.userId === userId) {
        return of(Boolean(chunk));
      }
      return comments === 'any' ? countOwnReplies(chunk).pipe(map(Boolean)) : of(false);
    }),
    distinctUntilChanged(),
  );
}
