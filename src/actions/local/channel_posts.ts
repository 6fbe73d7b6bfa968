import {localAction, modelsOf} from '@/actions/frame';
import {POSTS, type PostsActionType} from '@/constants/action_type';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {collectModels, removeDuplicatesModels} from '@/database/operator/models';
import type {ServerDataOperator} from '@/database/operator/server';
import {getIsCRTEnabled} from '@/database/queries/collapsed_threads';
import type {Model} from '@/database/records/model';
import type {RawPost} from '@/types/post';
import type {RawUser} from '@/types/user';
import {getLastFetchedAtFromPosts} from '@/utils/raw_posts';
import {isToCome} from '@/utils/server_time';

import {updateLastPostAt, updateMyChannelLastFetchedAt} from './channel';
import {prepareThreadsFromReceivedPosts} from './thread';
import {prepareUsers} from './user';

export type ReceivedPosts = {
  posts: readonly RawPost[];
  /** The empty string stores the posts outside the chunks of their channel. */
  actionType: PostsActionType | '';
  order?: readonly string[];
  previousPostId?: string;
  authors?: readonly RawUser[];
  /** When the server was asked for the posts, by `preciseNow`. */
  askedAt?: number;
};

/** Stores the newest posts of a channel, and notes up to when they have been fetched. */
export function storePostsForChannel(serverUrl: string, channelId: string, received: ReceivedPosts) {
  return localAction('storePostsForChannel', serverUrl, async ({database, operator}) => {
    const models = await prepareModelsForChannelPosts(serverUrl, channelId, received, await getIsCRTEnabled(database));
    await operator.batchRecords(models, 'storePostsForChannel');
    return {models};
  });
}

export async function prepareModelsForChannelPosts(
  serverUrl: string,
  channelId: string,
  received: ReceivedPosts,
  isCRTEnabled: boolean,
): Promise<Model[]> {
  const {database, operator} = getServerDatabaseAndOperator(serverUrl);
  const {posts} = received;
  const present = posts.filter((post) => !isToCome(serverUrl, getLastFetchedAtFromPosts([post])));
  const lastFetchedAt = getLastFetchedAtFromPosts(present);
  const lastPostAt = posts
    .filter((post) => !isCRTEnabled || !post.root_id)
    .reduce((latest, post) => Math.max(latest, post.create_at), 0);

  const models = await collectModels(database, [
    prepareReceivedPosts(operator, received, isCRTEnabled),
    lastFetchedAt
      ? updateMyChannelLastFetchedAt(serverUrl, channelId, lastFetchedAt, {prepareRecordsOnly: true}).then(modelsOf)
      : [],
    lastPostAt ? updateLastPostAt(serverUrl, channelId, lastPostAt, {prepareRecordsOnly: true}).then(modelsOf) : [],
  ]);
  return removeDuplicatesModels(models);
}

/** The posts, their authors and, while threads are collapsed, a thread for each root. */
export async function prepareReceivedPosts(
  operator: ServerDataOperator,
  {authors = [], askedAt, ...page}: ReceivedPosts,
  isCRTEnabled: boolean,
): Promise<Model[]> {
  if (page.posts.length === 0) {
    return [];
  }
  const withoutDeletedRoots = page.posts.filter((post) => post.root_id || !post.delete_at);
  const isThread = page.actionType === POSTS.RECEIVED_IN_THREAD;
  return collectModels(operator.database, [
    operator.handlePosts({...page, prepareRecordsOnly: true}),
    prepareUsers(operator, authors),
    isCRTEnabled
      ? prepareThreadsFromReceivedPosts(operator, withoutDeletedRoots, {updateLastFetchedAt: isThread, askedAt})
      : [],
  ]);
}

export function prepareNewPosts(operator: ServerDataOperator, posts: readonly RawPost[]): Promise<Model[]> {
  const order = posts.map(({id}) => id);
  return operator.handlePosts({actionType: POSTS.RECEIVED_NEW, order, posts, prepareRecordsOnly: true});
}
