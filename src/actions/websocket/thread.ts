import {orThrow} from '@/actions/frame';
import {markTeamThreadsAsRead, processReceivedThreads, updateThread} from '@/actions/local/thread';
import {fetchThread} from '@/actions/remote/thread';
import {forgetUnreportedReads} from '@/actions/remote/unreported_reads';
import {refetchOnceCopied} from '@/actions/until_copied';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {getCurrentTeamId} from '@/database/queries/system';
import {getCurrentThreadId, getOpenThreadIds} from '@/managers/reading';
import {isSeen} from '@/managers/security/cover';
import type {RawThread} from '@/types/thread';
import type {WebSocketMessage} from '@/types/websocket';
import {startDetached} from '@/utils/detached';

import {parseField} from './parse_field';

/** Without a thread, the whole team was marked as read. */
type ReadData = {thread_id?: string; timestamp: number; unread_mentions: number; unread_replies: number};

type FollowData = {thread_id: string; state: boolean};

/** Only a thread's followers get this event. */
export async function handleThreadUpdatedEvent(serverUrl: string, event: WebSocketMessage) {
  const {database} = getServerDatabaseAndOperator(serverUrl);
  const thread = parseField<RawThread>(event, 'thread');
  if (thread) {
    const teamId = event.broadcast.team_id || (await getCurrentTeamId(database));
    // The server counts a reply as unread until it hears that the open thread shows it. That would flash a badge.
    const isBeingRead = thread.id === getCurrentThreadId() && isSeen();
    const counts = isBeingRead && {unread_mentions: undefined, unread_replies: undefined};
    const threads = [{...thread, ...counts, is_following: true}];
    await processReceivedThreads(serverUrl, threads, teamId, {prepareRecordsOnly: false});
  }
}

export async function handleThreadReadChangedEvent(serverUrl: string, {data, broadcast}: WebSocketMessage<ReadData>) {
  const {thread_id, timestamp, unread_mentions, unread_replies} = data;
  if (!thread_id) {
    await markTeamThreadsAsRead(serverUrl, broadcast.team_id);
    return;
  }

  await forgetUnreportedReads(serverUrl, [thread_id]);
  // An open thread keeps its line of new replies.
  const viewed_at = getOpenThreadIds().includes(thread_id) ? undefined : timestamp;
  const patch = {unread_mentions, unread_replies, last_viewed_at: timestamp, viewed_at};
  await updateThread(serverUrl, thread_id, patch, {prepareRecordsOnly: false});
}

/**
 * Stores whether the user follows the thread. Somebody who chose to has nothing unread, and somebody who follows
 * because of a mention has. Only the server knows which it was.
 */
export async function handleThreadFollowChangedEvent(serverUrl: string, event: WebSocketMessage<FollowData>) {
  const {thread_id, state} = event.data;
  const asksServer = state && (await getIsCRTEnabled(getServerDatabaseAndOperator(serverUrl).database));
  const patch = {is_following: state, ...(!asksServer && {unread_mentions: 0, unread_replies: 0})};
  await updateThread(serverUrl, thread_id, patch, {prepareRecordsOnly: false});
  if (asksServer) {
    const refetch = () => fetchThread(serverUrl, event.broadcast.team_id, thread_id);
    orThrow(await refetch());
    startDetached(refetchOnceCopied(serverUrl, thread_id, refetch), 'Fetching a thread once more');
  }
}
