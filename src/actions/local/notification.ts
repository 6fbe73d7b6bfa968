import {type ActionResult, localAction} from '@/actions/frame';
import {getMyChannel} from '@/database/queries/channel';
import {getIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {getServer} from '@/database/queries/servers';
import {getThreadById} from '@/database/queries/thread';
import {notifications, type RawNotification} from '@/platform/notifications';
import type {NotificationWithData} from '@/types/notification';
import {serverNow} from '@/utils/server_time';
import {isString} from '@/utils/type_tests';

import {markChannelAsViewed} from './channel_unread';
import {updateThread} from './thread';

/** Removes the notifications of a channel or thread that the user has read on another device. */
export function handleClearNotification(
  serverUrl: string,
  {payload, sentAt}: NotificationWithData,
): Promise<ActionResult> {
  return localAction('handleClearNotification', serverUrl, async ({database}) => {
    const {channel_id: channelId, root_id: rootId} = payload;
    if (!channelId) {
      return {};
    }
    const isThread = rootId && (await getIsCRTEnabled(database));
    // Notifications that were sent later are about unread messages.
    notifications.removeDelivered({serverUrl, channelId, threadId: isThread ? rootId : undefined, until: sentAt});
    if (!isThread) {
      return markChannelAsViewed(serverUrl, channelId, {noticesUntil: sentAt, prepareRecordsOnly: false});
    }
    const thread = await getThreadById(database, rootId);
    const read = {unread_mentions: 0, unread_replies: 0, last_viewed_at: serverNow(serverUrl)};
    return thread?.isFollowing ? updateThread(serverUrl, rootId, read, {prepareRecordsOnly: false}) : {};
  });
}

/**
 * Removes the notices of everything that is read by now, since the push that should have cleared them may have been
 * lost. Notices that were sent after the time `until` stay: they are newer than what is known here.
 */
export function removeReadNotifications(serverUrl: string, until = serverNow(serverUrl)): Promise<ActionResult> {
  return localAction('removeReadNotifications', serverUrl, async ({database}) => {
    const [isCRTEnabled, server] = await Promise.all([getIsCRTEnabled(database), getServer(serverUrl)]);
    const isRead = async ({payload = {}, sentAt}: RawNotification) => {
      const {channel_id: channelId, root_id: rootId} = payload;
      // The app's own notices lack these fields, and are not about messages.
      if (!sentAt || !isString(channelId)) {
        return false;
      }
      if (isCRTEnabled && isString(rootId) && rootId) {
        const thread = await getThreadById(database, rootId);
        return thread !== undefined && (thread.unreadReplies === 0 || sentAt <= thread.lastViewedAt);
      }
      const member = await getMyChannel(database, channelId);
      const hasNothingUnread = !member?.isUnread && member?.mentionsCount === 0;
      return hasNothingUnread || sentAt <= (member?.lastViewedAt ?? 0);
    };
    notifications.removeDelivered({serverUrl, serverId: server?.identifier, until}, isRead);
    return {};
  });
}

/** Call this while the server's identifier is still stored: notifications may name the server by it alone. */
export async function removeServerNotifications(serverUrl: string): Promise<void> {
  const server = await getServer(serverUrl);
  notifications.removeDelivered({serverUrl, serverId: server?.identifier});
}
