import {modelsOf} from '@/actions/frame';
import {storeChanges} from '@/actions/local/batch';
import {wasCountedWithChannel} from '@/actions/local/counted_posts';
import {markPostAsDeleted} from '@/actions/local/post';
import {createThreadFromNewPost, prepareNothingUnread, updateThread} from '@/actions/local/thread';
import {prepareUsers} from '@/actions/local/user';
import {fetchChannelStats} from '@/actions/remote/channel';
import {deleteArrived} from '@/actions/remote/given_up_posts';
import {fetchPostById} from '@/actions/remote/post';
import {fetchAuthorsOrNone} from '@/actions/remote/post_authors';
import {openChannelIfNeeded} from '@/actions/remote/preference';
import {fetchNewChannel, refetchInTurn} from '@/actions/remote/sync/crossed_events';
import {fetchThread} from '@/actions/remote/thread';
import {inTurnOf, NO_CHANNEL} from '@/actions/turns';
import {isSynchronised, refetchOnceCopied} from '@/actions/until_copied';
import {POSTS} from '@/constants/action_type';
import {Events} from '@/constants/events';
import {WebsocketEvents} from '@/constants/websocket';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {prepareRepliesOfDeletedThreads} from '@/database/models/returned_drafts';
import {prepareDeleteTraces} from '@/database/operator/post';
import {syncPermalinkPreviewsForEditedPost} from '@/database/operator/quotes';
import type {ServerDataOperator} from '@/database/operator/server';
import {getChannelById, getMyChannel} from '@/database/queries/channel';
import {getIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {getPostById} from '@/database/queries/post';
import {getCurrentChannelId, getCurrentUserId} from '@/database/queries/system';
import {getThreadById} from '@/database/queries/thread';
import type {Database} from '@/database/records/database';
import {events} from '@/platform/events';
import {preciseNow} from '@/platform/time';
import {isAgentPost} from '@/plugins/agents/agent_post';
import {streamingStore} from '@/plugins/agents/streaming';
import type {RawPost} from '@/types/post';
import type {WebSocketMessage} from '@/types/websocket';
import {startDetached} from '@/utils/detached';
import {safeParseJSONStringArray} from '@/utils/json';
import {hasArrayChanged} from '@/utils/lists';
import {logDebug} from '@/utils/log';
import {isPostEphemeral, shouldIgnorePost} from '@/utils/post';
import {restoreEphemeralIdentityFieldsForEdit} from '@/utils/raw_posts';

import {prepareUnreadCounts} from './channel_unread';
import {addEarlyEdit, getEarlyEdit} from './early_edits';
import {parseField} from './parse_field';

export async function handleNewPostEvent(serverUrl: string, event: WebSocketMessage): Promise<void> {
  const {database, operator} = getServerDatabaseAndOperator(serverUrl);
  const begunAt = preciseNow();
  const post = parseField<RawPost>(event, 'post');
  if (!post) {
    return;
  }
  const mentions = safeParseJSONStringArray(event.data.mentions);
  const myId = await getCurrentUserId(database);
  const wasStored = Boolean(await getPostById(database, post.id));
  const isMine = post.user_id === myId;
  const isInThread = await staysInThread(database, post);
  // The post may have been fetched before its event came. Then the counts lack it, or count it without knowing that it
  // mentions the user or is their own.
  const isMiscounted = wasCountedWithChannel(serverUrl, post)
    ? isMine || mentions.includes(myId)
    : wasStored && !isMine;
  // Whoever writes has read the channel, also for the server, unless they have marked it as unread since. A post that
  // was scheduled has no pending id.
  const wasWritten = isMine && post.pending_post_id && !isInThread;
  const mayBeRead = wasWritten && (await getMyChannel(database, post.channel_id))?.isUnread;
  if (isMiscounted || mayBeRead) {
    startDetached(refetchInTurn(serverUrl, post.channel_id), 'Counting what is unread');
  }
  if (wasStored) {
    return;
  }
  if (await hasUnsentCopy(database, post)) {
    // Our own message is back. It is stored here too, since the answer may be lost. `sendUnsentPost` does the rest.
    await storeChanges(operator, [preparePost(operator, post, isInThread)], 'handleNewPostEvent');
    return;
  }

  const member = await getOrFetchMyChannel(serverUrl, database, post.channel_id);
  if (!member) {
    logDebug('A post in the unknown channel', post.channel_id, 'was dropped.');
    return;
  }
  await fetchMissingRoot(serverUrl, database, post);
  await endTyping(serverUrl, database, post);
  const authors = await fetchAuthorsOrNone(serverUrl, [post]);
  // These requests can take long. A synchronisation that has ended meanwhile has brought the post, unless it was deleted.
  // It brings no ephemeral ones.
  const isStale = event.event !== WebsocketEvents.EPHEMERAL_MESSAGE && isSynchronised(serverUrl, begunAt);
  if (operator.isPostDeleted(post) || isStale) {
    return;
  }
  const latest = latestVersion(serverUrl, post);
  if (await getIsCRTEnabled(database)) {
    await createThreadFromNewPost(serverUrl, post, {prepareRecordsOnly: false});
  }
  const changes = [
    prepareUsers(operator, authors),
    prepareUnreadCounts(serverUrl, member, post, {isInThread, mentions}),
    preparePost(operator, latest, isInThread),
  ];
  await storeChanges(operator, changes, 'handleNewPostEvent');
  if (isMine) {
    startDetached(deleteArrived(serverUrl), 'Deleting a message that was given up');
  }
  if (!shouldIgnorePost(post)) {
    startDetached(openChannelIfNeeded(serverUrl, post.channel_id), 'Showing a hidden conversation');
  }
}

/**
 * Notes that an edit of an agent's answer has come. It waits for its turn to be stored, and meanwhile the agent may
 * begin a new answer, which is to stay.
 */
export function outdateStreamedAnswer(serverUrl: string, event: WebSocketMessage): void {
  const post = parseField<RawPost>(event, 'post');
  if (post && keepsAnswerItself(post)) {
    streamingStore.markOutdated(serverUrl, post.id);
  }
}

export async function handlePostEdited(serverUrl: string, event: WebSocketMessage): Promise<void> {
  const {database, operator} = getServerDatabaseAndOperator(serverUrl);
  const edited = parseField<RawPost>(event, 'post');
  if (!edited) {
    return;
  }
  const stored = await getPostById(database, edited.id);
  if (!stored) {
    addEarlyEdit(serverUrl, edited);
    const quotes = syncPermalinkPreviewsForEditedPost(database, edited);
    await storeChanges(operator, [quotes], 'handlePostEdited - permalink sync only');
    return;
  }

  const identity = {create_at: stored.createAt, root_id: stored.rootId, user_id: stored.userId};
  const post = isPostEphemeral(stored) ? restoreEphemeralIdentityFieldsForEdit(edited, identity) : edited;
  if (
    hasArrayChanged(await stored.files.fetchIds(), post.file_ids ?? []) ||
    stored.isPinned !== Boolean(post.is_pinned)
  ) {
    refreshChannelStats(serverUrl, post.channel_id);
  }
  const authors = await fetchAuthorsOrNone(serverUrl, [post]);
  const changes = [
    syncPermalinkPreviewsForEditedPost(database, post),
    prepareUsers(operator, authors),
    // An edit says nothing about the posts around it, which may not be stored.
    operator.handlePosts({actionType: '', order: [post.id], posts: [post], prepareRecordsOnly: true}),
  ];
  await storeChanges(operator, changes, 'handlePostEdited');
  if (keepsAnswerItself(post)) {
    streamingStore.removeOutdated(serverUrl, post.id);
  }
}

/**
 * Whether the post holds the agent's answer. In place of one with a conversation, the streamed text shows until that
 * was fetched.
 */
function keepsAnswerItself(post: RawPost): boolean {
  return isAgentPost(post) && !post.props?.conversation_id;
}

/** Marks the post as deleted and takes its content away. Its replies and quotes go. */
export async function handlePostDeleted(serverUrl: string, event: WebSocketMessage): Promise<void> {
  const {database, operator} = getServerDatabaseAndOperator(serverUrl);
  const post = parseField<RawPost>(event, 'post');
  if (!post) {
    return;
  }
  operator.noteDeletedPosts([post.id]);
  await storeChanges(operator, [prepareDeleteTraces(database, [post.id])], 'handlePostDeleted - traces');
  const stored = await getPostById(database, post.id);
  if (!stored) {
    // A thread counts also the replies that were never fetched.
    if (post.root_id && (await getThreadById(database, post.root_id))) {
      startDetached(refreshThread(serverUrl, database, post), 'Fetching a changed thread');
    }
    return;
  }
  if (stored.isPinned || (await stored.files.fetchCount()) > 0) {
    refreshChannelStats(serverUrl, post.channel_id);
  }
  const [isInThread, ownThread] = await Promise.all([staysInThread(database, post), getThreadById(database, post.id)]);

  // The event's count still holds the deleted reply.
  const thread = {reply_count: Math.max((post.reply_count ?? 0) - 1, 0)};
  const changes = [
    markPostAsDeleted(serverUrl, post, {prepareRecordsOnly: true}).then(modelsOf),
    prepareRepliesOfDeletedThreads(database, [post]),
    isInThread ? updateThread(serverUrl, post.root_id, thread, {prepareRecordsOnly: true}).then(modelsOf) : undefined,
    // The replies are deleted with their root, so nothing is left to read.
    ownThread && prepareNothingUnread(ownThread),
  ];
  await storeChanges(operator, changes, 'handlePostDeleted');
  if (isInThread) {
    startDetached(refreshThread(serverUrl, database, post), 'Fetching a changed thread');
  }
}

/** With collapsed threads a reply is not part of its channel's list, nor of its counts. */
async function staysInThread(database: Database, post: RawPost): Promise<boolean> {
  return Boolean(post.root_id) && (await getIsCRTEnabled(database));
}

/** The sender chooses the pending id, so it could be the id of any post. */
async function hasUnsentCopy(database: Database, {pending_post_id, user_id}: RawPost): Promise<boolean> {
  const copy = pending_post_id ? await getPostById(database, pending_post_id) : undefined;
  return copy?.userId === user_id && copy.pendingPostId === copy.id;
}

function preparePost(operator: ServerDataOperator, post: RawPost, isInThread: boolean) {
  const actionType = isInThread ? POSTS.RECEIVED_IN_THREAD : POSTS.RECEIVED_NEW;
  return operator.handlePosts({actionType, order: [post.id], posts: [post], prepareRecordsOnly: true});
}

async function getOrFetchMyChannel(serverUrl: string, database: Database, channelId: string) {
  if (!(await getMyChannel(database, channelId))) {
    await fetchNewChannel(serverUrl, channelId, 'handleNewPostEvent - channel');
  }
  return getMyChannel(database, channelId);
}

async function fetchMissingRoot(serverUrl: string, database: Database, {root_id}: RawPost) {
  if (root_id && !(await getPostById(database, root_id))) {
    startDetached(fetchPostById(serverUrl, root_id), 'Fetching the root of a reply');
  }
}

async function endTyping(serverUrl: string, database: Database, {channel_id, root_id, user_id}: RawPost) {
  if (channel_id === (await getCurrentChannelId(database))) {
    const typist = {serverUrl, channelId: channel_id, rootId: root_id, userId: user_id};
    events.emit(Events.USER_STOP_TYPING, {...typist, now: Date.now()});
  }
}

function latestVersion(serverUrl: string, post: RawPost): RawPost {
  const edited = getEarlyEdit(serverUrl, post.id);
  if (edited && isPostEphemeral({type: post.type, deleteAt: 0})) {
    return restoreEphemeralIdentityFieldsForEdit(edited, post);
  }
  return edited ?? post;
}

function refreshChannelStats(serverUrl: string, channelId: string) {
  startDetached(fetchChannelStats(serverUrl, channelId), 'Counting the pinned posts and files');
}

async function refreshThread(serverUrl: string, database: Database, reply: RawPost) {
  const channel = await getChannelById(database, reply.channel_id);
  if (channel) {
    // In turn with the events of threads: an older one that still waits would undo the answer.
    const refetch = () => fetchThread(serverUrl, channel.teamId, reply.root_id);
    await inTurnOf(serverUrl, [NO_CHANNEL], refetch);
    await refetchOnceCopied(serverUrl, reply.root_id, refetch);
  }
}
