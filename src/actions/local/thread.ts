import {localAction, modelsOf} from '@/actions/frame';
import {POSTS} from '@/constants/action_type';
import {QX_TABLES} from '@/constants/database';
import {PostTypes} from '@/constants/post';
import type {ThreadModel} from '@/database/models/thread';
import type {PrepareOption} from '@/database/operator/base';
import {setGiven} from '@/database/operator/input';
import {collectModels} from '@/database/operator/models';
import type {ServerDataOperator} from '@/database/operator/server';
import type {ReceivedThread, TeamThreadsSync} from '@/database/operator/thread';
import {getPostById} from '@/database/queries/post';
import {getThreadById, queryThreadsInTeam} from '@/database/queries/thread';
import {oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import type {Editable, Model} from '@/database/records/model';
import type {RawPost} from '@/types/post';
import type {RawThread} from '@/types/thread';
import {serverNow} from '@/utils/server_time';

import {storeOrPrepare} from './batch';
import {prepareOthers} from './user';

type ThreadFields = Pick<
  RawThread,
  'is_following' | 'last_viewed_at' | 'reply_count' | 'unread_mentions' | 'unread_replies'
> & {viewed_at?: number};

/** Fields that are missing or null keep their stored value. */
type ThreadPatch = {[Field in keyof ThreadFields]?: ThreadFields[Field] | null};

export function updateThread(
  serverUrl: string,
  threadId: string,
  patch: ThreadPatch,
  {prepareRecordsOnly}: PrepareOption,
) {
  return changeThread('updateThread', serverUrl, threadId, {prepareRecordsOnly}, (row) =>
    setGiven(row, {
      isFollowing: patch.is_following,
      lastViewedAt: patch.last_viewed_at,
      replyCount: patch.reply_count,
      unreadMentions: patch.unread_mentions,
      unreadReplies: patch.unread_replies,
      viewedAt: patch.viewed_at,
    }),
  );
}

/** Begins a visit: the line of new replies is drawn where the last visit ended. */
export function markThreadAsViewed(serverUrl: string, threadId: string) {
  return changeThread('markThreadAsViewed', serverUrl, threadId, {prepareRecordsOnly: false}, (row) => {
    row.viewedAt = row.lastViewedAt;
  });
}

/**
 * The root of a thread makes a new thread. A reply adds its author to the participants, and makes the user follow.
 * `askedAt` is given if the post comes from the answer to sending it. If replies were counted since then, their number
 * stays.
 */
export function createThreadFromNewPost(
  serverUrl: string,
  post: RawPost,
  {askedAt, prepareRecordsOnly}: PrepareOption & {askedAt?: number},
) {
  return storeThreadModels('createThreadFromNewPost', serverUrl, {prepareRecordsOnly}, (operator) => {
    if (!post.root_id) {
      return prepareThreadsFromReceivedPosts(operator, [post], {askedAt});
    }
    const isCounted = askedAt !== undefined && operator.haveRepliesBeenCountedSince(post.root_id, askedAt);
    const threadsParticipants = [{thread_id: post.root_id, participants: [{id: post.user_id}]}];
    return collectModels(operator.database, [
      prepareFollowThreadOfReply(serverUrl, operator, isCounted ? {...post, reply_count: undefined} : post),
      operator.handleThreadParticipants({threadsParticipants, skipSync: true, prepareRecordsOnly: true}),
    ]);
  });
}

/** Stores threads of a team's list, with their root posts and participants. */
export function processReceivedThreads(
  serverUrl: string,
  received: readonly RawThread[],
  teamId: string,
  {prepareRecordsOnly}: PrepareOption,
) {
  return storeThreadModels('processReceivedThreads', serverUrl, {prepareRecordsOnly}, (operator) => {
    const threads = received.map((thread) => ({...thread, lastFetchedAt: thread.post?.create_at ?? 0}));
    const posts = received.flatMap(({post}) => post ?? []);
    const participants = received.flatMap((thread) => thread.participants ?? []);
    return collectModels(operator.database, [
      operator.handlePosts({actionType: POSTS.RECEIVED_IN_CHANNEL, order: [], posts, prepareRecordsOnly: true}),
      operator.handleThreads({threads, teamId, prepareRecordsOnly: true}),
      prepareOthers(operator, participants),
    ]);
  });
}

export function markTeamThreadsAsRead(serverUrl: string, teamId: string) {
  return storeThreadModels('markTeamThreadsAsRead', serverUrl, {prepareRecordsOnly: false}, async ({database}) => {
    const unread = queryThreadsInTeam(database, teamId, {onlyUnreads: true, hasReplies: true, isFollowing: true});
    const now = serverNow(serverUrl);
    const read = {unreadMentions: 0, unreadReplies: 0, lastViewedAt: now, viewedAt: now};
    return (await unread.fetch()).map((thread) => thread.prepareUpdate((row) => Object.assign(row, read)));
  });
}

export function prepareNothingUnread(thread: ThreadModel): ThreadModel {
  return thread.prepareUpdate((row) => Object.assign(row, {unreadMentions: 0, unreadReplies: 0}));
}

export function prepareUnfollowed(thread: ThreadModel): ThreadModel {
  return thread.prepareUpdate((row) => Object.assign(row, {isFollowing: false, unreadMentions: 0, unreadReplies: 0}));
}

export function updateTeamThreadsSync(serverUrl: string, sync: TeamThreadsSync, {prepareRecordsOnly}: PrepareOption) {
  return storeThreadModels('updateTeamThreadsSync', serverUrl, {prepareRecordsOnly}, (operator) =>
    operator.handleTeamThreadsSync({data: [sync], prepareRecordsOnly: true}),
  );
}

async function prepareFollowThreadOfReply(serverUrl: string, operator: ServerDataOperator, reply: RawPost) {
  const followed = {reply_count: reply.reply_count, is_following: true};
  if (await getThreadById(operator.database, reply.root_id)) {
    return modelsOf(await updateThread(serverUrl, reply.root_id, followed, {prepareRecordsOnly: true}));
  }
  const root = await getPostById(operator.database, reply.root_id);
  return root ? prepareThreadsFromReceivedPosts(operator, [{...(await root.toApi()), ...followed}]) : [];
}

function changeThread(
  name: string,
  serverUrl: string,
  threadId: string,
  {prepareRecordsOnly}: PrepareOption,
  fill: (row: Editable<ThreadModel>) => void,
) {
  return localAction(name, serverUrl, async ({database, operator}) => {
    const thread = await getThreadById(database, threadId);
    if (!thread) {
      throw new Error('Thread not found');
    }
    const countBefore = thread.replyCount;
    const model = thread.prepareUpdate(fill);
    if (thread.replyCount !== countBefore) {
      operator.noteRepliesCounted([threadId]);
    }
    await storeOrPrepare(operator, [model], name, {prepareRecordsOnly});
    return {model};
  });
}

function storeThreadModels(
  name: string,
  serverUrl: string,
  {prepareRecordsOnly}: PrepareOption,
  prepare: (operator: ServerDataOperator) => Promise<Model[]>,
) {
  return localAction(name, serverUrl, ({operator}) =>
    storeOrPrepare(operator, [prepare(operator)], name, {prepareRecordsOnly}),
  );
}

/** Prepares a thread for each root post. With `updateLastFetchedAt`, replies update the time of their thread. */
export async function prepareThreadsFromReceivedPosts(
  operator: ServerDataOperator,
  posts: readonly RawPost[],
  {updateLastFetchedAt = false, askedAt}: {updateLastFetchedAt?: boolean; askedAt?: number} = {},
): Promise<Model[]> {
  const threads = posts.filter(canBeginThread).map(threadOf);
  const models = threads.length > 0 ? await operator.handleThreads({threads, askedAt, prepareRecordsOnly: true}) : [];
  if (!updateLastFetchedAt) {
    return models;
  }
  const handledIds = new Set(threads.map(({id}) => id));
  const replies = posts.filter((post) => post.root_id && !handledIds.has(post.root_id));
  return [...models, ...(await prepareFetchMarks(operator.database, replies))];
}

function canBeginThread(post: RawPost): boolean {
  return !post.root_id && (!post.type || post.type === PostTypes.CUSTOM_CALLS);
}

/** Posts from a search carry nothing about their thread: the missing fields keep their stored value. */
function threadOf(root: RawPost): ReceivedThread {
  const {id, participants, reply_count, last_reply_at, is_following} = root;
  return {id, participants, reply_count, last_reply_at, is_following, post: root, lastFetchedAt: root.create_at};
}

async function prepareFetchMarks(database: Database, replies: readonly RawPost[]): Promise<Model[]> {
  const newest = new Map<string, number>();
  for (const {root_id, create_at, update_at, delete_at} of replies) {
    newest.set(root_id, Math.max(newest.get(root_id) ?? 0, create_at, update_at, delete_at ?? 0));
  }
  const threads = database.table(QX_TABLES.SERVER.THREAD).where({id: oneOf([...newest.keys()])});
  return (await threads.fetch()).map((thread) =>
    thread.prepareUpdate((row) => {
      row.lastFetchedAt = Math.max(row.lastFetchedAt, newest.get(row.id) ?? 0);
    }),
  );
}
