import {type ActionResult, localAction} from '@/actions/frame';
import {getIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {getThreadById} from '@/database/queries/thread';
import type {NotificationWithData} from '@/types/notification';
import {serverNow} from '@/utils/server_time';

import {markChannelAsViewed} from './channel_unread';
import {updateThread} from './thread';

/** The user has read the channel or thread on another device. */
export function handleClearNotification(serverUrl: string, {payload}: NotificationWithData): Promise<ActionResult> {
  return localAction('handleClearNotification', serverUrl, async ({database}) => {
    const {channel_id: channelId, root_id: rootId} = payload;
    if (!channelId) {
      return {};
    }
    if (!rootId || !(await getIsCRTEnabled(database))) {
      return markChannelAsViewed(serverUrl, channelId, {prepareRecordsOnly: false});
    }
    const thread = await getThreadById(database, rootId);
    const read = {unread_mentions: 0, unread_replies: 0, last_viewed_at: serverNow(serverUrl)};
    return thread?.isFollowing ? updateThread(serverUrl, rootId, read, {prepareRecordsOnly: false}) : {};
  });
}
