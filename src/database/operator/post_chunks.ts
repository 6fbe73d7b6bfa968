// A chunk is a stretch of creation times, both ends included, within which all posts of a channel are stored. A thread
// has only one. It shows all stored replies from there on, also those after its end, which events have brought.

import {POSTS, type PostsActionType} from '@/constants/action_type';
import {QX_TABLES} from '@/constants/database';
import {MINUTE} from '@/constants/durations';
import type {PostsInChannelModel} from '@/database/models/posts_in_channel';
import {oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import type {RawPost} from '@/types/post';
import {logDebug} from '@/utils/log';

import {isId} from './input';
import {hasDeleteTime, type KeyedRecordRules, prepareDeletes, prepareKeyedRecords} from './pipeline';

const {POSTS_IN_CHANNEL, POSTS_IN_THREAD} = QX_TABLES.SERVER;

/**
 * A new post can arrive shortly after a newer one. If it is older than the loaded posts by more than this, it was
 * fetched on its own, and the posts between are not loaded.
 */
export const OVERTAKEN_WITHIN = MINUTE;

type Stretch = {earliest: number; latest: number};
type Chunk = PostsInChannelModel;
type ThreadStretch = Stretch & {rootId: string};

/** The chunk that was begun last in each channel. */
const begun = new WeakMap<Database, Map<string, Chunk>>();

const WIDENING_THREADS = new Set<string>([
  POSTS.RECEIVED_BEFORE,
  POSTS.RECEIVED_IN_CHANNEL,
  POSTS.RECEIVED_IN_THREAD,
  POSTS.RECEIVED_NEW,
  POSTS.RECEIVED_SINCE,
]);

const THREAD_CHUNKS: KeyedRecordRules<typeof POSTS_IN_THREAD, ThreadStretch> = {
  tableName: POSTS_IN_THREAD,
  buildKey: ({rootId}) => rootId,
  transformer: (row, replies) => {
    Object.assign(row, replies);
  },
  skipUnchanged: true,
};

/** Prepares the changes that received posts of one channel make to its chunks. The post list shows the newest chunk. */
export async function handlePostsInChannel(
  database: Database,
  posts: readonly RawPost[],
  actionType: PostsActionType | '',
): Promise<Chunk[]> {
  const placed = posts.filter(hasTime);
  if (placed.length === 0) {
    return [];
  }
  switch (actionType) {
    case POSTS.RECEIVED_IN_CHANNEL:
      return handleReceivedPostsInChannel(database, placed);
    case POSTS.RECEIVED_BEFORE:
      return handleReceivedPostsInChannelBefore(database, placed);
    case POSTS.RECEIVED_SINCE:
      return handleReceivedPostsInChannelSince(database, placed);
    case POSTS.RECEIVED_NEW:
      return handleNewPostsInChannel(database, placed);
    case POSTS.RECEIVED_AFTER:
      throw new Error('Posts cannot be stored as RECEIVED_AFTER: nothing says which chunk they continue');
    default:
      return [];
  }
}

/** Prepares the one chunk of each thread so that it takes in the replies among the posts. */
export async function handlePostsInThread(
  database: Database,
  posts: readonly RawPost[],
  actionType: PostsActionType | '',
) {
  const stretches = WIDENING_THREADS.has(actionType) ? stretchesOfReplies(posts) : [];
  if (stretches.length === 0) {
    return [];
  }
  const stored = await database
    .table(POSTS_IN_THREAD)
    .where({rootId: oneOf(stretches.map(({rootId}) => rootId))})
    .sortBy('latest', 'desc')
    .fetch();
  const widened = stretches.map((replies) => {
    const chunk = stored.find(({rootId}) => rootId === replies.rootId);
    // While threads are not collapsed, scrolling through the channel brings their replies, too.
    const isPage =
      actionType === POSTS.RECEIVED_BEFORE ||
      (actionType === POSTS.RECEIVED_IN_THREAD && posts.some(({id}) => id === replies.rootId));
    return chunk ? {...replies, ...(isPage ? joinPage(chunk, replies) : joinSingle(chunk, replies))} : replies;
  });
  return prepareKeyedRecords(database, THREAD_CHUNKS, widened, stored);
}

/** Begins the chunk anew with a page that does not reach back to it, as after a long absence. Scrolling brings the rest. */
function joinPage(chunk: Stretch, page: Stretch): Stretch {
  return page.earliest > chunk.latest ? page : spanning(chunk, page);
}

/** Widens the chunk only a little backwards. Any other reply may have come after a gap in the events, or be an old one. */
function joinSingle({earliest, latest}: Stretch, reply: Stretch): Stretch {
  return {
    earliest: earliest - reply.earliest < OVERTAKEN_WITHIN ? Math.min(earliest, reply.earliest) : earliest,
    latest,
  };
}

/** A page from anywhere in the channel. If it begins and ends outside every chunk, it becomes one. */
async function handleReceivedPostsInChannel(database: Database, posts: readonly RawPost[]) {
  const live = posts.filter((post) => !hasDeleteTime(post));
  if (live.length === 0) {
    logDebug('handleReceivedPostsInChannel received only deleted posts; skipping interval creation');
    return [];
  }
  const {page, chunks, prepareCreate} = await locate(database, live);
  const touched = chunks.find((chunk) => holds(chunk, page.earliest) || holds(chunk, page.latest));
  if (touched && holds(touched, page.earliest) && holds(touched, page.latest)) {
    return [];
  }
  return mergePostInChannelChunks(touched ? widen(touched, page) : prepareCreate(), chunks);
}

/** An older page always continues the newest chunk, the one that is being scrolled. */
async function handleReceivedPostsInChannelBefore(database: Database, posts: readonly RawPost[]) {
  const {page, chunks, prepareCreate} = await locate(database, posts);
  const newest = chunks.at(0);
  if (!newest) {
    return [prepareCreate()];
  }
  if (newest.earliest <= page.earliest) {
    return [];
  }
  return mergePostInChannelChunks(widen(newest, {earliest: page.earliest, latest: newest.latest}), chunks);
}

/** Widens the newest chunk, also a little backwards: a conversation's first message may arrive after the second. */
async function handleNewPostsInChannel(database: Database, posts: readonly RawPost[]) {
  const {chunks, prepareCreate} = await locate(database, posts);
  const newest = chunks.at(0);
  if (!newest) {
    return [prepareCreate()];
  }
  const reached = posts
    .map(stretchOf)
    .filter(({earliest}) => newest.earliest - earliest < OVERTAKEN_WITHIN)
    .reduce(spanning, {earliest: newest.earliest, latest: newest.latest});
  const isCovered = newest.earliest === reached.earliest && newest.latest === reached.latest;
  return isCovered ? [] : mergePostInChannelChunks(widen(newest, reached), chunks);
}

/** New and changed posts move only the newest end: an old post that was edited says nothing about those after it. */
async function handleReceivedPostsInChannelSince(database: Database, posts: readonly RawPost[]) {
  const {page, chunks, prepareCreate} = await locate(database, posts);
  const newest = chunks.at(0);
  if (!newest) {
    return [prepareCreate()];
  }
  return newest.latest >= page.latest ? [] : [widen(newest, {earliest: newest.earliest, latest: page.latest})];
}

/** The stretch of the posts, and the chunks of their channel from the newest to the oldest. */
async function locate(database: Database, posts: readonly RawPost[]) {
  const table = database.table(POSTS_IN_CHANNEL);
  const channelId = posts[0].channel_id;
  const page = posts.map(stretchOf).reduce(spanning);
  const stored = await table.where({channelId}).sortBy('latest', 'desc').fetch();
  return {
    page,
    chunks: stored.filter((chunk) => chunk.pending !== 'destroy'),
    prepareCreate: () => prepareChunk(database, channelId, page),
  };
}

/**
 * Creates a chunk for the page. A new post and the page with it can arrive at the same time. Neither finds the other's
 * chunk in the database, and of two chunks the list would show only the newest message. So the second one joins the
 * first, which is not stored yet.
 */
function prepareChunk(database: Database, channelId: string, page: Stretch): Chunk {
  const chunks = begun.get(database) ?? new Map<string, Chunk>();
  const other = chunks.get(channelId);
  const joined = other?.pending === 'create' && overlap(other, page) ? {id: other.id, ...spanning(other, page)} : page;
  const chunk = database.table(POSTS_IN_CHANNEL).prepareCreate((row) => Object.assign(row, joined, {channelId}));
  begun.set(database, chunks.set(channelId, chunk));
  return chunk;
}

/** The target takes in every chunk that it overlaps, also those that it reaches only by growing. */
function mergePostInChannelChunks(target: Chunk, newestFirst: readonly Chunk[]): Chunk[] {
  const absorbed: Chunk[] = [];
  for (const chunk of newestFirst) {
    if (chunk !== target && overlap(chunk, target)) {
      widen(target, chunk);
      absorbed.push(chunk);
    }
  }
  return [target, ...prepareDeletes(absorbed)];
}

function stretchesOfReplies(posts: readonly RawPost[]): ThreadStretch[] {
  const byRoot = new Map<string, Stretch>();
  for (const reply of posts.filter((post) => isId(post.root_id) && hasTime(post))) {
    const own = stretchOf(reply);
    byRoot.set(reply.root_id, spanning(byRoot.get(reply.root_id) ?? own, own));
  }
  return Array.from(byRoot, ([rootId, stretch]) => ({rootId, ...stretch}));
}

/** A deleted post may come with little more than its id. */
function hasTime(post: RawPost): boolean {
  return Number.isFinite(post.create_at);
}

function stretchOf(post: RawPost): Stretch {
  return {earliest: post.create_at, latest: post.create_at};
}

function spanning(one: Stretch, other: Stretch): Stretch {
  return {earliest: Math.min(one.earliest, other.earliest), latest: Math.max(one.latest, other.latest)};
}

function overlap(one: Stretch, other: Stretch): boolean {
  return one.earliest <= other.latest && other.earliest <= one.latest;
}

function holds({earliest, latest}: Stretch, time: number): boolean {
  return earliest <= time && time <= latest;
}

function widen(chunk: Chunk, stretch: Stretch): Chunk {
  return chunk.prepareUpdate((row) => Object.assign(row, spanning(row, stretch)));
}
