import {firstValueFrom} from 'rxjs';

import {handleClearNotification} from '@/actions/local/notification';
import {backgroundNotification, openNotification} from '@/actions/remote/notification';
import {hasServerEndedSession} from '@/actions/remote/session';
import {Events} from '@/constants/events';
import {NOTIFICATION_TYPE} from '@/constants/push_notification';
import {Screens} from '@/constants/screens';
import {getServerDatabaseAndOperator, openDatabases} from '@/database/manager/open_databases';
import {observeIsMutedSetting} from '@/database/queries/channel';
import {getIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {getServerDisplayName, isActiveServer} from '@/database/queries/servers';
import {isChannelInSight, NavigationStore} from '@/managers/navigation/store';
import {getCurrentThreadId, isReadingChannel} from '@/managers/reading';
import {alertServerUnreadable} from '@/managers/session/server_alerts';
import {events} from '@/platform/events';
import type {NotificationPayload, NotificationWithData} from '@/types/notification';
import {getIntlShape} from '@/utils/intl';
import {logInfo} from '@/utils/log';

import {mayNoticesShowMessages, withoutMessage} from './appearance';
import {InAppNotificationStore} from './banner_store';
import {getServerUrlFromNotification, getSignedInSender, isCallsStartedMessage} from './record';

/** A notification of an unknown type or server is ignored. */
export async function processNotification(notification: NotificationWithData): Promise<void> {
  const serverUrl = await getServerUrlFromNotification(notification);
  if (!serverUrl) {
    if (notification.userInteraction && (await getSignedInSender(notification.payload))) {
      alertServerUnreadable(getIntlShape());
    }
    return;
  }
  switch (notification.payload.type) {
    case NOTIFICATION_TYPE.CLEAR:
      await handleClearNotification(serverUrl, notification);
      break;
    case NOTIFICATION_TYPE.MESSAGE:
      await handleMessageNotification(serverUrl, notification);
      break;
    case NOTIFICATION_TYPE.SESSION:
      await handleSessionNotification(serverUrl, notification);
      break;
  }
}

async function handleMessageNotification(serverUrl: string, notification: NotificationWithData) {
  if (notification.foreground) {
    await handleInAppNotification(serverUrl, notification);
  } else if (notification.userInteraction) {
    await openNotification(serverUrl, notification);
  } else {
    await backgroundNotification(serverUrl, notification);
  }
}

async function handleSessionNotification(serverUrl: string, {userInteraction}: NotificationWithData) {
  logInfo('Session expired notification');
  if (!(await hasServerEndedSession(serverUrl))) {
    return;
  }
  if (userInteraction) {
    events.emit(Events.SESSION_EXPIRED, serverUrl);
  } else {
    events.emit(Events.SERVER_LOGOUT, {serverUrl, isEndedByServer: true});
  }
}

async function handleInAppNotification(serverUrl: string, notification: NotificationWithData) {
  if (await shouldStaySilent(notification)) {
    return;
  }
  const serverName = openDatabases.serverDatabases.size > 1 ? await getServerDisplayName(serverUrl) : undefined;
  // Whoever sees the active server has passed its gates, but maybe not those of the notification's server.
  const isOpen = (await isActiveServer(serverUrl)) || (await mayNoticesShowMessages(serverUrl));
  InAppNotificationStore.show(isOpen ? notification : withoutMessage(notification), serverUrl, serverName);
}

/** Whether the open app should stay silent: a call rings by itself, and the channel may be muted or on screen. */
export async function shouldStaySilent(notification: NotificationWithData): Promise<boolean> {
  const {payload} = notification;
  const serverUrl = await getServerUrlFromNotification(notification);
  return (
    isCallsStartedMessage(payload) ||
    (serverUrl !== undefined &&
      ((await isOnScreen(serverUrl, payload)) || (await isInMutedChannel(serverUrl, payload))))
  );
}

function isInMutedChannel(serverUrl: string, {channel_id: channelId = ''}: NotificationPayload) {
  const {database} = getServerDatabaseAndOperator(serverUrl);
  return firstValueFrom(observeIsMutedSetting(database, channelId));
}

async function isOnScreen(serverUrl: string, {channel_id: channelId = '', root_id: rootId}: NotificationPayload) {
  const screen = NavigationStore.getVisibleScreen();
  const isThreadOpen = screen === Screens.THREAD || screen === Screens.AGENT_CHAT;
  if (isThreadOpen && rootId && rootId === getCurrentThreadId()) {
    return true;
  }
  return (
    isChannelInSight(screen) &&
    isReadingChannel(serverUrl, channelId) &&
    !(rootId && (await getIsCRTEnabled(getServerDatabaseAndOperator(serverUrl).database)))
  );
}
