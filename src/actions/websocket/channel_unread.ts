import {modelsOf} from '@/actions/frame';
import {storeChanges} from '@/actions/local/batch';
import {prepareLaterTime} from '@/actions/local/channel';
import {markChannelAsViewed, prepareUnread, prepareViewed} from '@/actions/local/channel_unread';
import {forgetCounted, wasCountedWithChannel} from '@/actions/local/counted_posts';
import {fetchUnread} from '@/actions/remote/channel_unread';
import {readsFromCopies} from '@/actions/remote/copies';
import {refetchInTurn} from '@/actions/remote/sync/crossed_events';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import type {MyChannelModel} from '@/database/models/my_channel';
import {getMyChannel} from '@/database/queries/channel';
import {getCurrentUserId} from '@/database/queries/system';
import {isReadingChannel} from '@/managers/reading';
import {preciseNow} from '@/platform/time';
import type {RawPost} from '@/types/post';
import type {WebSocketMessage} from '@/types/websocket';
import {startDetached} from '@/utils/detached';
import {isFromWebhook, isSystemMessage, shouldIgnorePost} from '@/utils/post';

/** The time just before the first unread post, as if the user had viewed the channel then. */
type UnreadData = {last_viewed_at: number};

/** Updates the channel's unread counts and last time. While it is being read, the line above the new messages stays. */
export async function prepareUnreadCounts(
  serverUrl: string,
  member: MyChannelModel,
  post: RawPost,
  {isInThread, mentions}: {isInThread: boolean; mentions: string[]},
): Promise<MyChannelModel> {
  const myId = await getCurrentUserId(member.database);
  if (isInThread) {
    return member;
  }
  prepareLaterTime(member, 'lastPostAt', post.create_at);
  if (shouldIgnorePost(post)) {
    return member;
  }
  const isWrittenByMe = post.user_id === myId && !isSystemMessage(post) && !isFromWebhook(post);
  const isRead = isReadingChannel(serverUrl, member.id);
  if (isWrittenByMe) {
    return member.manuallyUnread ? member : prepareViewed(serverUrl, member, {keepsLine: isRead});
  }
  if (isRead) {
    // The channel stays read, but the button that leads to new messages shows this count.
    prepareViewed(serverUrl, member, {keepsLine: true}).prepareUpdate((row) => (row.messageCount += 1));
  } else if (!wasCountedWithChannel(serverUrl, post)) {
    const messageCount = (member.isUnread ? member.messageCount : 0) + 1;
    const mentionsCount = member.mentionsCount + (mentions.includes(myId) ? 1 : 0);
    // If this device's clock is fast, the user viewed the channel later than the server wrote the message.
    const from = Math.min(member.lastViewedAt + 1, post.create_at);
    prepareUnread(member, {messageCount, mentionsCount, from});
  }
  return member;
}

export async function handlePostUnread(
  serverUrl: string,
  {data, broadcast}: WebSocketMessage<UnreadData>,
  arrivedAt = preciseNow(),
) {
  const {database} = getServerDatabaseAndOperator(serverUrl);
  const {channel_id} = broadcast;
  // The event lacks the channel's total, and by now that may include later posts. So all counts must be of one time.
  if (
    (await getMyChannel(database, channel_id)) &&
    // An answer that knows of an earlier mark at the same post looks up to date, and may lack the latest message.
    (!(await fetchUnread(serverUrl, channel_id, data.last_viewed_at + 1, arrivedAt)) ||
      (await readsFromCopies(serverUrl)))
  ) {
    startDetached(refetchInTurn(serverUrl, channel_id), 'Counting what is unread');
  }
}

export function handleChannelViewedEvent(serverUrl: string, {data}: WebSocketMessage<{channel_id: string}>) {
  return markViewedElsewhere(serverUrl, [data.channel_id], 'markChannelAsViewed');
}

export function handleMultipleChannelsViewedEvent(
  serverUrl: string,
  {data}: WebSocketMessage<{channel_times: Record<string, number>}>,
) {
  return markViewedElsewhere(serverUrl, Object.keys(data.channel_times), 'handleMultipleChannelsViewedEvent');
}

/** The channel that is being read here is left alone, or its line of new messages would vanish. */
async function markViewedElsewhere(serverUrl: string, channelIds: string[], batchName: string) {
  const {operator} = getServerDatabaseAndOperator(serverUrl);
  forgetCounted(serverUrl, channelIds);
  const changes = channelIds.map(async (id) =>
    isReadingChannel(serverUrl, id)
      ? []
      : modelsOf(await markChannelAsViewed(serverUrl, id, {prepareRecordsOnly: true})),
  );
  await storeChanges(operator, changes, batchName);
}
