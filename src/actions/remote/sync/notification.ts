import type {ActionResult} from '@/actions/frame';
import {openNotificationTarget} from '@/actions/remote/notification_target';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {PerformanceMetricsManager} from '@/managers/performance_metrics';
import {WebsocketManager} from '@/managers/websocket/manager';
import type {NotificationWithData} from '@/types/notification';
import {startDetached} from '@/utils/detached';

/** Runs when a tap on a notification starts the app: its channel or thread opens before anything else is fetched. */
export function pushNotificationEntry(
  serverUrl: string,
  notification: NotificationWithData,
  groupLabel?: RequestGroupLabel,
): Promise<ActionResult> {
  PerformanceMetricsManager.startTimeToInteraction();
  return openNotificationTarget(serverUrl, notification, groupLabel).finally(() =>
    startDetached(WebsocketManager.openAll(groupLabel), 'Opening the sockets'),
  );
}
