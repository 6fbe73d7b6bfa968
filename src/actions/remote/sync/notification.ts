import {type ActionResult, localAction} from '@/actions/frame';
import {switchToChannelById} from '@/actions/remote/channel_switch';
import {refetchCurrentUser} from '@/actions/remote/current_user';
import {
  activateServer,
  checkNotificationMembership,
  getNotificationTarget,
  type NotificationTarget,
} from '@/actions/remote/notification_target';
import {fetchPostById} from '@/actions/remote/post';
import {fetchAndSwitchToThread} from '@/actions/remote/thread';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {getPostById} from '@/database/queries/post';
import {getCurrentUserId} from '@/database/queries/system';
import type {Database} from '@/database/records/database';
import {openAnswer} from '@/managers/choice';
import {emitNotificationError} from '@/managers/notifications/errors';
import {PerformanceMetricsManager} from '@/managers/performance_metrics';
import {WebsocketManager} from '@/managers/websocket/manager';
import {keyboard} from '@/platform/keyboard';
import type {NotificationPayload} from '@/types/notification';
import {startDetached} from '@/utils/detached';
import {isRefusal} from '@/utils/errors';

/** Runs when a tap on a notification starts the app: its channel or thread opens before anything else is fetched. */
export function pushNotificationEntry(
  serverUrl: string,
  payload: NotificationPayload,
  groupLabel?: RequestGroupLabel,
): Promise<ActionResult> {
  return localAction('pushNotificationEntry', serverUrl, async ({database}) => {
    try {
      await keyboard.dismiss();
      PerformanceMetricsManager.startTimeToInteraction();
      await activateServer(serverUrl);
      // A server whose data may not be kept starts with an empty database.
      if (!(await getCurrentUserId(database))) {
        await refetchCurrentUser(serverUrl);
      }
      await openTarget(serverUrl, database, await getNotificationTarget(database, payload), groupLabel);
      return {};
    } finally {
      startDetached(WebsocketManager.openAll(groupLabel), 'Opening the sockets');
    }
  });
}

async function openTarget(
  serverUrl: string,
  database: Database,
  target: NotificationTarget,
  groupLabel?: RequestGroupLabel,
) {
  const {threadId, channelId, teamId} = target;
  const find = async () => {
    const membership = await checkNotificationMembership(serverUrl, target, groupLabel);
    const rootId =
      'missing' in membership || !threadId ? '' : await findRootId(serverUrl, database, threadId, groupLabel);
    return {membership, rootId};
  };
  await openAnswer(find, async ({membership, rootId}) => {
    if ('missing' in membership) {
      const {missing, error} = membership;
      emitNotificationError(isRefusal(error) ? missing : 'Connection');
      return {};
    }
    if (!threadId) {
      PerformanceMetricsManager.setLoadTarget('CHANNEL');
      return switchToChannelById(serverUrl, channelId, {teamId, groupLabel});
    }
    if (!rootId) {
      emitNotificationError('Post');
      return {};
    }
    PerformanceMetricsManager.setLoadTarget('THREAD');
    return fetchAndSwitchToThread(serverUrl, rootId, {isFromNotification: true, groupLabel});
  });
}

async function findRootId(serverUrl: string, database: Database, postId: string, groupLabel?: RequestGroupLabel) {
  const stored = await getPostById(database, postId);
  if (stored) {
    return stored.rootId || postId;
  }
  const fetched = await fetchPostById(serverUrl, postId, {groupLabel});
  return 'error' in fetched ? undefined : fetched.post.root_id || postId;
}
