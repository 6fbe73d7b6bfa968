import {type ActionResult, type FetchOptions, localAction, orThrow, remoteAction} from '@/actions/frame';
import {storeChanges} from '@/actions/local/batch';
import {deletePostsForChannel} from '@/actions/local/channel_change';
import {prepareReceivedPosts, type ReceivedPosts, storePostsForChannel} from '@/actions/local/channel_posts';
import {removePosts} from '@/actions/local/post';
import {untilCopied} from '@/actions/until_copied';
import type {Client} from '@/client/rest';
import {isAnswerTooLong} from '@/client/rest/error';
import type {PostThreadOptions} from '@/client/rest/post';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {POSTS, type PostsActionType} from '@/constants/action_type';
import {General} from '@/constants/general';
import {PER_PAGE_DEFAULT} from '@/constants/headers';
import {prepareDeleteTraces} from '@/database/operator/post';
import {OVERTAKEN_WITHIN} from '@/database/operator/post_chunks';
import {syncPermalinkPreviewsForEditedPost} from '@/database/operator/quotes';
import type {ServerDataOperator} from '@/database/operator/server';
import {getMyChannel} from '@/database/queries/channel';
import {getIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {
  getFirstFromServer,
  queryPostReplies,
  queryPostsById,
  queryPostsChunk,
  queryPostsInChannel,
  whereFromServer,
} from '@/database/queries/post';
import {querySavedPostsPreferences} from '@/database/queries/preference';
import {getCurrentUserId} from '@/database/queries/system';
import {atLeast, noneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import {preciseNow} from '@/platform/time';
import type {PostList, RawPost} from '@/types/post';
import type {RawUser} from '@/types/user';
import {isBoRPost} from '@/utils/burn_on_read';
import {startDetached} from '@/utils/detached';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {isNotFound, isRefusal} from '@/utils/errors';
import {setFetchingThreadState, setThreadFetchFailed} from '@/utils/fetching_threads';
import {logWarning} from '@/utils/log';
import {withMark} from '@/utils/promises';
import {postsInOrder, processPostsFetched, withoutEarliest} from '@/utils/raw_posts';
import {isRecent, isToCome} from '@/utils/server_time';

import {fetchAuthorsOrNone, fetchMissedAuthors, storeScatteredPosts} from './post_authors';

/** A server sends no more changed posts than this in one answer, and does not say when there are more. */
const MAX_CHANGED_POSTS = 1000;

/**
 * So many saved posts that the server's list lacks are looked up each time, since they may have been deleted. The list
 * always lacks some others, such as those of channels that the user has left.
 */
const MAX_RECHECKED = 10;

type Page = ReturnType<typeof processPostsFetched> & {askedAt: number};

type ChannelPage = Page & {channelId: string; actionType: PostsActionType; authors: RawUser[]};

type ThreadOptions = Pick<PostThreadOptions, 'fetchAll' | 'fromCreateAt' | 'fromPost'> & {
  groupLabel?: RequestGroupLabel;
};

type PageRequest = {
  serverUrl: string;
  channelId: string;
  actionType: PostsActionType;
} & FetchOptions;

/** Brings a channel up to date: its newest page the first time, and later all that has changed since. */
export function fetchPostsForChannel(
  serverUrl: string,
  channelId: string,
  {fetchOnly, skipAuthors, groupLabel}: FetchOptions & {skipAuthors?: boolean} = {},
): Promise<ActionResult<ChannelPage>> {
  const work = async ({database}: {database: Database}): Promise<ChannelPage> => {
    const page = await fetchMissingPosts(database, serverUrl, channelId, groupLabel);
    if (!skipAuthors) {
      startDetached(fetchMissedAuthors(serverUrl, channelId), 'Fetching who wrote earlier posts');
    }
    const authors = skipAuthors ? [] : await fetchAuthorsOrNone(serverUrl, page.posts, groupLabel);
    const received = {...page, channelId, authors};
    if (fetchOnly) {
      return received;
    }

    orThrow(await storePostsForChannel(serverUrl, channelId, received));
    if (!(await getEmptyNewestChunk(database, channelId))) {
      return received;
    }
    logWarning('fetchPostsForChannel: newest interval has no posts left, refetching', channelId);
    // If fetching the page fails, the empty chunk makes the next fetch try again. So it is deleted only afterwards.
    const newestPage = orThrow(await fetchPosts(serverUrl, channelId, {groupLabel}));
    await (await getEmptyNewestChunk(database, channelId))?.destroyPermanently();
    return {...newestPage, channelId, actionType: POSTS.RECEIVED_IN_CHANNEL, authors};
  };
  return whileLoading({serverUrl, channelId, fetchOnly}, () =>
    remoteAction('fetchPostsForChannel', serverUrl, work, {logoutCheck: 'off'}),
  );
}

async function fetchMissingPosts(
  database: Database,
  serverUrl: string,
  channelId: string,
  groupLabel?: RequestGroupLabel,
): Promise<Page & {actionType: PostsActionType}> {
  const fetchNewest = async () => {
    const newest = orThrow(await fetchPosts(serverUrl, channelId, {fetchOnly: true, groupLabel}));
    return {...newest, actionType: POSTS.RECEIVED_IN_CHANNEL};
  };
  const fetchedUpTo = (await getMyChannel(database, channelId))?.lastFetchedAt;
  const since = fetchedUpTo || (await getFirstSeen(database, channelId));
  if (!since || isToCome(serverUrl, since)) {
    return fetchNewest();
  }
  // Asks from a little earlier on: the server may list a change after a newer one, and its event may have been dropped.
  const changed = await fetchPostsSince(serverUrl, channelId, Math.max(since - OVERTAKEN_WITHIN, 1), groupLabel);
  if (((await getMyChannel(database, channelId))?.lastFetchedAt ?? 0) < (fetchedUpTo ?? 0)) {
    // The posts stored before are gone: the user may have left the channel meanwhile, and joined it again.
    return fetchMissingPosts(database, serverUrl, channelId, groupLabel);
  }
  const page = 'error' in changed && isAnswerTooLong(changed.error) ? undefined : orThrow(changed);
  if (page && page.order.length < MAX_CHANGED_POSTS) {
    const posts = await withoutBurnt(database, page.posts, fetchedUpTo);
    return {...page, posts, actionType: fetchedUpTo ? POSTS.RECEIVED_SINCE : POSTS.RECEIVED_NEW};
  }
  logWarning('fetchPostsForChannel: more has changed than one answer holds, starting anew', channelId);
  const newest = await fetchNewest();
  // Deletes the stored posts only now that others replace them. Posts newer than the page stay: they were just sent.
  const until = newest.posts.find(({id}) => id === newest.order[0])?.create_at;
  orThrow(await deletePostsForChannel(serverUrl, channelId, {until, prepareRecordsOnly: false}));
  return newest;
}

/**
 * Leaves out burnt posts, which a list of changes names as if they were unrevealed. A post that was fetched before and
 * is not stored has burnt.
 */
async function withoutBurnt(database: Database, posts: readonly RawPost[], fetchedUpTo = 0): Promise<RawPost[]> {
  const known = posts.flatMap((post) => (isBoRPost(post) && post.create_at <= fetchedUpTo ? post.id : []));
  const stored = await queryPostsById(database, known).fetchIds();
  return posts.filter(({id}) => !known.includes(id) || stored.includes(id));
}

/** For pulling the list down. If the list is empty although posts count as loaded, all are dropped and fetched anew. */
export function refreshPostsForChannel(serverUrl: string, channelId: string, isListEmpty = false) {
  const work = async ({database}: {database: Database}) => {
    const chunkCount = isListEmpty ? await queryPostsInChannel(database, channelId).fetchCount() : 0;
    if (chunkCount > 0) {
      logWarning('refreshPostsForChannel resetting hidden channel', channelId, chunkCount);
      orThrow(await deletePostsForChannel(serverUrl, channelId, {prepareRecordsOnly: false}));
    }
    return fetchPostsForChannel(serverUrl, channelId);
  };
  return remoteAction('refreshPostsForChannel', serverUrl, work, {logoutCheck: 'off'});
}

/** The newest page. */
export function fetchPosts(serverUrl: string, channelId: string, {fetchOnly, groupLabel}: FetchOptions = {}) {
  const request = {serverUrl, channelId, actionType: POSTS.RECEIVED_IN_CHANNEL, fetchOnly, groupLabel};
  return fetchPage('fetchPosts', request, (client, collapsed) =>
    fetchWholeTimes((page, perPage) => client.getPosts(channelId, page, perPage, collapsed, undefined, groupLabel)),
  );
}

function fetchPostsSince(serverUrl: string, channelId: string, since: number, groupLabel?: RequestGroupLabel) {
  const request = {serverUrl, channelId, actionType: POSTS.RECEIVED_SINCE, fetchOnly: true, groupLabel};
  return fetchPage('fetchPostsSince', request, (client, collapsed) =>
    client.getPostsSince(channelId, since, collapsed, undefined, groupLabel),
  );
}

/** The given post may have just been written, and is then not found at once. */
export function fetchPostsBefore(serverUrl: string, channelId: string, postId: string) {
  const request = {serverUrl, channelId, actionType: POSTS.RECEIVED_BEFORE};
  return untilCopied(() =>
    fetchPage('fetchPostsBefore', request, (client, collapsed) =>
      fetchWholeTimes((page, perPage) => client.getPostsBefore(channelId, postId, page, perPage, collapsed)),
    ),
  );
}

/** A post with its neighbours on both sides, newest first. */
export function fetchPostsAround(
  serverUrl: string,
  channelId: string,
  postId: string,
  perPage: number = General.POST_AROUND_CHUNK_SIZE,
  collapsed = false,
) {
  return remoteAction('fetchPostsAround', serverUrl, async ({client, operator}) => {
    const [after, thread, before] = await Promise.all([
      client.getPostsAfter(channelId, postId, 0, perPage, collapsed),
      client.getPostThread(postId, {fetchAll: true, collapsedThreads: collapsed}),
      client.getPostsBefore(channelId, postId, 0, perPage, collapsed),
    ]);
    const posts = [after, {...thread, order: [postId]}, before].flatMap(postsInOrder);
    const received = {posts, actionType: POSTS.RECEIVED_AROUND};
    await storeWithAuthors('fetchPostsAround', {serverUrl, operator}, received, collapsed);
    return {posts};
  });
}

/** Fetches the newest replies, those before a given one, or all. */
export async function fetchPostThread(serverUrl: string, rootId: string, {groupLabel, ...options}: ThreadOptions = {}) {
  const fetch = () =>
    remoteAction('fetchPostThread', serverUrl, async ({client, database, operator}) => {
      const collapsed = await getIsCRTEnabled(database);
      const stored = await whereFromServer(queryPostReplies(database, rootId)).fetch();
      // Their age counts when the server is asked, since its answer can take long.
      const copied = stored.filter(({createAt}) => !isRecent(serverUrl, createAt));
      const askedAt = preciseNow();
      const perPage = options.fetchAll ? undefined : PER_PAGE_DEFAULT + 1;
      const query = {collapsedThreads: collapsed, perPage, ...options};
      const answer = await client.getPostThread(rootId, query, groupLabel);
      const isLast = !answer.has_next && answer.order.length < (perPage ?? Infinity);
      const page = processPostsFetched(isLast ? answer : withoutEarliest(answer, rootId));
      const received = {...page, askedAt, actionType: POSTS.RECEIVED_IN_THREAD};
      await storeWithAuthors('fetchPostThread', {serverUrl, operator, groupLabel}, received, collapsed);
      // No event tells of replies that were deleted while this device was offline, but the page lacks them.
      const earliest = isLast ? 0 : Math.min(...page.posts.flatMap((post) => (post.root_id ? post.create_at : [])));
      const {fromCreateAt: latest = Infinity} = options;
      const ids = new Set(page.posts.map(({id}) => id));
      const deleted = copied.filter(({id, createAt}) => earliest < createAt && createAt < latest && !ids.has(id));
      orThrow(await removePosts(serverUrl, deleted));
      return {posts: page.posts};
    });
  const result = await withMark(
    () => setFetchingThreadState(serverUrl, rootId, true),
    () => setFetchingThreadState(serverUrl, rootId, false),
    fetch,
  );
  setThreadFetchFailed(serverUrl, rootId, 'error' in result && !isRefusal(result.error));
  return result;
}

/** Stores the post outside the chunks of its channel, which may never have been opened on this device. */
export function fetchPostById(serverUrl: string, postId: string, {fetchOnly, groupLabel}: FetchOptions = {}) {
  return remoteAction('fetchPostById', serverUrl, async ({client, operator}) => {
    const post = await client.getPost(postId, groupLabel);
    if (!fetchOnly) {
      await storeScatteredPosts('fetchPostById', serverUrl, operator, [post]);
    }
    return {post};
  });
}

/** Fetches a post that may have been edited or deleted unnoticed, and changes or removes it here, with its quotes. */
export function recheckPost(serverUrl: string, postId: string, createAt: number) {
  return localAction('recheckPost', serverUrl, async ({database, operator}) => {
    const fetched = await fetchPostById(serverUrl, postId);
    if (!('error' in fetched)) {
      await storeChanges(operator, [syncPermalinkPreviewsForEditedPost(database, fetched.post)], 'recheckPost');
    } else if (isNotFound(fetched.error) && !isRecent(serverUrl, createAt)) {
      await removePosts(serverUrl, [{id: postId, type: ''}]);
      await storeChanges(operator, [prepareDeleteTraces(database, [postId])], 'recheckPost');
    }
    return fetched;
  });
}

/** Fetches the saved posts of all teams. */
export function fetchSavedPosts(serverUrl: string) {
  return fetchScatteredPosts('fetchSavedPosts', serverUrl, async (client, database) => {
    const answer = await client.getSavedPosts(await getCurrentUserId(database));
    startDetached(recheckUnlisted(serverUrl, database, answer), 'Looking for deleted saved posts');
    return answer;
  });
}

/**
 * Looks again at stored saved posts that the server's list lacks: no event tells of those that were deleted while this
 * device was offline.
 */
async function recheckUnlisted(serverUrl: string, database: Database, {order, posts}: PostList) {
  const oldest = order.length < PER_PAGE_DEFAULT ? 0 : Math.min(...order.map((id) => posts[id].create_at));
  const saved = (await querySavedPostsPreferences(database).fetch()).map(({name}) => name);
  const unlisted = queryPostsById(database, saved, 'desc').where({id: noneOf(order), createAt: atLeast(oldest)});
  const rechecked = await unlisted.take(MAX_RECHECKED).fetch();
  await Promise.all(rechecked.map(({id, createAt}) => recheckPost(serverUrl, id, createAt)));
}

export function fetchPinnedPosts(serverUrl: string, channelId: string) {
  return fetchScatteredPosts('fetchPinnedPosts', serverUrl, (client) => client.getPinnedPosts(channelId));
}

export function fetchPostInfo(serverUrl: string, postId: string) {
  return remoteAction('fetchPostInfo', serverUrl, async ({client}) => ({postInfo: await client.getPostInfo(postId)}));
}

/**
 * The time of the first post that an event has brought, for a channel that was empty when it was fetched. Posts may be
 * missing from there on. Unsent posts do not count. 0 when there is none.
 */
async function getFirstSeen(database: Database, channelId: string): Promise<number> {
  const chunk = await queryPostsInChannel(database, channelId).fetchFirst();
  const first = chunk && (await getFirstFromServer(database, chunk));
  return first?.createAt ?? 0;
}

/**
 * The post list shows only the newest chunk. If that has no posts, or only unsent ones or replies that stay in their
 * threads, it hides the older chunks.
 */
async function getEmptyNewestChunk(database: Database, channelId: string) {
  const chunks = await queryPostsInChannel(database, channelId).take(2).fetch();
  const newest = chunks.at(0);
  if (!newest) {
    return undefined;
  }
  const stored = queryPostsChunk(database, channelId, newest.earliest, newest.latest);
  const posts = (await getIsCRTEnabled(database)) ? stored.where({rootId: ''}) : stored;
  return (await (chunks.length > 1 ? whereFromServer(posts) : posts).fetchFirst()) ? undefined : newest;
}

function fetchPage(name: string, request: PageRequest, ask: (client: Client, collapsed: boolean) => Promise<PostList>) {
  const {serverUrl, actionType, fetchOnly, groupLabel} = request;
  return whileLoading(request, () =>
    remoteAction(name, serverUrl, async ({client, database, operator}) => {
      const collapsed = await getIsCRTEnabled(database);
      const askedAt = preciseNow();
      const page = {...processPostsFetched(await ask(client, collapsed)), askedAt};
      if (!fetchOnly) {
        await storeWithAuthors(name, {serverUrl, operator, groupLabel}, {...page, actionType}, collapsed);
      }
      return page;
    }),
  );
}

/** Fetches a page of posts without those of its earliest time (`withoutEarliest`), or more pages if all share one. */
async function fetchWholeTimes(
  fetch: (page: number, perPage: number) => Promise<PostList>,
  page = 0,
): Promise<PostList> {
  const perPage = General.POST_CHUNK_SIZE + 1;
  const list = await fetch(page, perPage);
  if (list.order.length < perPage) {
    return list;
  }
  const whole = withoutEarliest(list);
  if (whole !== list) {
    return whole;
  }
  const rest = await fetchWholeTimes(fetch, page + 1);
  return {...rest, order: [...list.order, ...rest.order], posts: {...list.posts, ...rest.posts}};
}

function fetchScatteredPosts(
  name: string,
  serverUrl: string,
  ask: (client: Client, database: Database) => Promise<PostList>,
) {
  return remoteAction(name, serverUrl, async ({client, database, operator}) => {
    const answer = await ask(client, database);
    const posts = postsInOrder(answer);
    await storeScatteredPosts(name, serverUrl, operator, posts);
    return {order: answer.order, posts};
  });
}

function whileLoading<T>(
  {serverUrl, channelId, fetchOnly}: Pick<PageRequest, 'serverUrl' | 'channelId' | 'fetchOnly'>,
  work: () => Promise<T>,
): Promise<T> {
  if (fetchOnly) {
    return work();
  }
  return withMark(
    () => EphemeralStore.addLoadingMessagesForChannel(serverUrl, channelId),
    () => EphemeralStore.stopLoadingMessagesForChannel(serverUrl, channelId),
    work,
  );
}

async function storeWithAuthors(
  batch: string,
  {serverUrl, operator, groupLabel}: {serverUrl: string; operator: ServerDataOperator; groupLabel?: RequestGroupLabel},
  received: ReceivedPosts,
  isCRTEnabled: boolean,
) {
  const authors = await fetchAuthorsOrNone(serverUrl, received.posts, groupLabel);
  await operator.batchRecords(await prepareReceivedPosts(operator, {...received, authors}, isCRTEnabled), batch);
}
