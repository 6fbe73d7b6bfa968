import {updateLastPostAt} from '@/actions/local/channel';
import {markChannelAsUnread, markChannelAsViewed} from '@/actions/local/channel_unread';
import {Screens} from '@/constants/screens';
import type {MyChannelModel} from '@/database/models/my_channel';
import {getCurrentChannelId, getCurrentUserId} from '@/database/queries/system';
import {NavigationStore} from '@/managers/navigation/store';
import {device} from '@/platform/device';
import type {RawPost} from '@/types/post';
import {isFromWebhook, isSystemMessage, shouldIgnorePost} from '@/utils/post';

import {wasCountedWithChannel} from './channel';

/** What a new post does to its channel's time and counts. All three actions prepare their change on the one `member`. */
export async function prepareUnreadCounts(
  serverUrl: string,
  member: MyChannelModel,
  post: RawPost,
  {isInThread, mentions}: {isInThread: boolean; mentions: string[]},
): Promise<MyChannelModel> {
  const [myId, isShown] = await Promise.all([getCurrentUserId(member.database), isOnScreen(member)]);
  if (!isInThread) {
    await updateLastPostAt(serverUrl, member.id, post.create_at, true);
  }
  if (shouldIgnorePost(post)) {
    return member;
  }
  const isWrittenByMe = post.user_id === myId && !isSystemMessage(post) && !isFromWebhook(post);
  if (isWrittenByMe && !member.manuallyUnread) {
    await markChannelAsViewed(serverUrl, member.id, false, true);
  } else if (!isInThread && !wasCountedWithChannel(serverUrl, post)) {
    const messageCount = (member.isUnread || isShown ? member.messageCount : 0) + 1;
    const mentionsCount = member.mentionsCount + (mentions.includes(myId) ? 1 : 0);
    await markChannelAsUnread(serverUrl, member.id, messageCount, mentionsCount, member.lastViewedAt, true);
  }
  return member;
}

async function isOnScreen({id, database}: MyChannelModel): Promise<boolean> {
  const showsAChannel = device.isTablet() || NavigationStore.getScreensInStack().includes(Screens.CHANNEL);
  return showsAChannel && id === (await getCurrentChannelId(database));
}
