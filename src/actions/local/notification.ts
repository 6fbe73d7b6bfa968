import {type ActionResult, localAction} from '@/actions/frame';
import {getIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {getServer} from '@/database/queries/servers';
import {getThreadById} from '@/database/queries/thread';
import {notifications} from '@/platform/notifications';
import type {NotificationWithData} from '@/types/notification';
import {serverNow} from '@/utils/server_time';

import {markChannelAsViewed} from './channel_unread';
import {updateThread} from './thread';

/** Removes the notifications of a channel or thread that the user has read on another device. */
export function handleClearNotification(serverUrl: string, {payload}: NotificationWithData): Promise<ActionResult> {
  return localAction('handleClearNotification', serverUrl, async ({database}) => {
    const {channel_id: channelId, root_id: rootId} = payload;
    if (!channelId) {
      return {};
    }
    const isThread = rootId && (await getIsCRTEnabled(database));
    notifications.removeDelivered({serverUrl, channelId, threadId: isThread ? rootId : undefined});
    if (!isThread) {
      return markChannelAsViewed(serverUrl, channelId, {prepareRecordsOnly: false});
    }
    const thread = await getThreadById(database, rootId);
    const read = {unread_mentions: 0, unread_replies: 0, last_viewed_at: serverNow(serverUrl)};
    return thread?.isFollowing ? updateThread(serverUrl, rootId, read, {prepareRecordsOnly: false}) : {};
  });
}

/** Call this while the server's identifier is still stored: notifications may name the server by it alone. */
export async function removeServerNotifications(serverUrl: string): Promise<void> {
  const server = await getServer(serverUrl);
  notifications.removeDelivered({serverUrl, serverId: server?.identifier});
}
