import {modelsOf} from '@/actions/frame';
import {storeChanges} from '@/actions/local/batch';
import {prepareLaterTime} from '@/actions/local/channel';
import {markChannelAsUnread, markChannelAsViewed, prepareUnread, prepareViewed} from '@/actions/local/channel_unread';
import {forgetCounted, noteCounted, wasCountedWithChannel} from '@/actions/local/counted_posts';
import {fetchMyChannel} from '@/actions/remote/channel';
import {forgetUnreportedReads, wasReadSince} from '@/actions/remote/unreported_reads';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import type {MyChannelModel} from '@/database/models/my_channel';
import {getMyChannel} from '@/database/queries/channel';
import {getIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {getCurrentUserId} from '@/database/queries/system';
import {isReadingChannel} from '@/managers/reading';
import type {RawPost} from '@/types/post';
import type {WebSocketMessage} from '@/types/websocket';
import {isFromWebhook, isSystemMessage, shouldIgnorePost} from '@/utils/post';

/** `msg_count` and `msg_count_root` count the messages that the user has read. */
type UnreadData = {
  msg_count: number;
  msg_count_root: number;
  mention_count: number;
  mention_count_root: number;
  last_viewed_at: number;
  /** Only a fetched membership has it. */
  last_update_at?: number;
};

/** Updates the channel's last time and unread counts for a new post. For a reader, the line of new messages stays. */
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
    prepareUnread(member, {messageCount, mentionsCount, from: member.lastViewedAt});
  }
  return member;
}

export async function handlePostUnread(serverUrl: string, {data, broadcast}: WebSocketMessage<UnreadData>) {
  const {database} = getServerDatabaseAndOperator(serverUrl);
  const [member, isCRT] = await Promise.all([getMyChannel(database, broadcast.channel_id), getIsCRTEnabled(database)]);
  if (!member) {
    return;
  }
  // The event lacks the channel's total, and by now that may include later posts. So all counts must be of one time.
  const fetched = await fetchMyChannel(serverUrl, member.id, {fetchOnly: true});
  const [channel, counts] = 'error' in fetched ? [undefined, data] : [fetched.channels[0], fetched.memberships[0]];
  const wasViewedSince = counts.last_viewed_at > data.last_viewed_at;
  if (wasViewedSince || (await wasReadSince(serverUrl, member.id, counts.last_update_at))) {
    return;
  }
  await forgetUnreportedReads(serverUrl, [member.id]);
  const [total, read = 0, mentionsCount = 0] = isCRT
    ? [channel?.total_msg_count_root, counts.msg_count_root, counts.mention_count_root]
    : [channel?.total_msg_count, counts.msg_count, counts.mention_count];
  const messageCount = total ? total - read : read;
  forgetCounted(serverUrl, [member.id]);
  noteCounted(serverUrl, channel ? [channel] : []);
  await markChannelAsUnread(serverUrl, member.id, {messageCount, mentionsCount, from: data.last_viewed_at});
}

export function handleChannelViewedEvent(serverUrl: string, {data}: WebSocketMessage<{channel_id: string}>) {
  return markViewedElsewhere(serverUrl, [data.channel_id], 'markChannelAsViewed');
}

export function handleMultipleChannelsViewedEvent(
  serverUrl: string,
  {data}: WebSocketMessage<{channel_times: Record<string, number>}>,
) {
  return markViewedElsewhere(serverUrl, Object.keys(data.channel_times), 'handleMultipleChannelViewedEvent');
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
