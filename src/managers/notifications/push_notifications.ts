import {storeDeviceToken} from '@/actions/local/global';
import {setExtraSessionProps, verifyPushProxy} from '@/actions/remote/sync/device_session';
import {PUSH_NOTIFY_ANDROID_APP} from '@/constants/device';
import {Events} from '@/constants/events';
import {NOTIFICATION_TYPE} from '@/constants/push_notification';
import {getDeviceToken} from '@/database/queries/global';
import {queryAllActiveServers, subscribeActiveServers} from '@/database/queries/servers';
import {appState} from '@/platform/app_state';
import {device} from '@/platform/device';
import {addManagedConfigListener} from '@/platform/device_gates';
import {events} from '@/platform/events';
import {notifications, type Presentation, type RawNotification} from '@/platform/notifications';
import type {Subscription} from '@/platform/types';
import {startDetached} from '@/utils/detached';
import {logDebug} from '@/utils/log';

import {describeNotices} from './appearance';
import {convertToNotificationData, isUnverified} from './record';
import {shouldStaySilent, processNotification} from './routing';

const TOKEN_PREFIX = `${PUSH_NOTIFY_ANDROID_APP}-v2:`;
const LOGGED_TOKEN_LENGTH = 16;

/** Joins the app to the device's notification service. */
class PushNotificationsSingleton {
  private subscriptions: Subscription[] = [];

  /** Without a server, there is nothing to notify of yet. The sign-in screen then asks for the permission. */
  init(hasCredentials: boolean): void {
    logDebug('PushNotifications: Initializing');
    this.cleanup();
    this.subscriptions = [
      notifications.onOpened(onNotificationOpened),
      notifications.onRegistered(({deviceToken}) =>
        startDetached(onRegistered(deviceToken), 'Storing the device token'),
      ),
      notifications.onReceivedForeground((notice, done) =>
        startDetached(onNotificationReceivedForeground(notice).then(done), 'Presenting a notification'),
      ),
      notifications.onRegistrationFailed((error) => logDebug('Notification registration failed', error)),
      notifications.onRegistrationDenied(() => logDebug('Notification registration denied')),
      appState.onChange(updateAppearance),
      appState.onChange((state) => state === 'active' && startDetached(tellServers(), 'Registering the device')),
      addManagedConfigListener(updateAppearance),
      events.on(Events.CONFIG_CHANGED, updateAppearance),
    ];
    const servers = subscribeActiveServers(updateAppearance);
    this.subscriptions.push({remove: () => servers?.unsubscribe()});
    if (hasCredentials) {
      startDetached(this.registerIfNeeded(), 'Registering for notifications');
    }
  }

  cleanup(): void {
    this.subscriptions.splice(0).forEach((subscription) => subscription.remove());
  }

  async registerIfNeeded(): Promise<void> {
    if (!(await notifications.isRegistered())) {
      await notifications.requestPermissions();
    }
    notifications.register();
  }
}

export const PushNotifications = new PushNotificationsSingleton();

async function onRegistered(token: string) {
  logDebug('Notification token registered', `${TOKEN_PREFIX}${token.slice(0, LOGGED_TOKEN_LENGTH)}...`);
  const deviceToken = token && TOKEN_PREFIX + token;
  // Only a new token is told at once. Each start gets the known one again, which can wait for the next connection, so
  // that the stored messages show first.
  if (deviceToken !== (await getDeviceToken())) {
    await storeDeviceToken(deviceToken);
    await tellServers();
  }
}

/**
 * Tells all servers this device's token and whether it may notify. Needed again and again: the token can come late or
 * change, and users allow notices in the phone's settings.
 */
async function tellServers() {
  const servers = (await queryAllActiveServers()?.fetch()) ?? [];
  await Promise.all(servers.flatMap(({url}) => [setExtraSessionProps(url), verifyPushProxy(url)]));
}

function onNotificationOpened(notice: RawNotification, done: () => void) {
  const notification = convertToNotificationData(notice);
  // An unverified notification may still open a message, whose content comes from the server. It may do nothing else.
  if (!isUnverified(notice) || notification.payload.type === NOTIFICATION_TYPE.MESSAGE) {
    startDetached(processNotification(notification), 'Opening a notification');
  }
  done();
}

/** Runs after each change that decides what the next notification may show. */
function updateAppearance() {
  startDetached(describeNotices(), 'Describing the notices');
}

async function onNotificationReceivedForeground(notice: RawNotification): Promise<Presentation> {
  if (isUnverified(notice)) {
    logDebug('not handling foreground notification because it was not verified, ackId=', notice.payload?.ackId);
    return {alert: false, sound: false, badge: false};
  }
  const notification = convertToNotificationData(notice, {userInteraction: false});
  const isCleared = notification.payload.type === NOTIFICATION_TYPE.CLEAR;
  // For a moment after the user has left the app, the device still reports notifications here.
  if (appState.current() !== 'active') {
    return {alert: !isCleared, sound: !isCleared, badge: true};
  }
  const foreground = device.isMainActivity();
  startDetached(processNotification({...notification, foreground}), 'Handling a notification');
  return {alert: false, badge: true, sound: !isCleared && !(foreground && (await shouldStaySilent(notification)))};
}
