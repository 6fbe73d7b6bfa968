import {storeDeviceToken} from '@/actions/local/global';
import {PUSH_NOTIFY_ANDROID_APP} from '@/constants/device';
import {NOTIFICATION_TYPE} from '@/constants/push_notification';
import {appState} from '@/platform/app_state';
import {device} from '@/platform/device';
import {type BackgroundResult, notifications, type Presentation, type RawNotification} from '@/platform/notifications';
import type {Subscription} from '@/platform/types';
import {startDetached} from '@/utils/detached';
import {logDebug, logWarning} from '@/utils/log';

import {convertToNotificationData, isCallsStartedMessage, isUnverified} from './record';
import {processNotification} from './routing';

const TOKEN_PREFIX = `${PUSH_NOTIFY_ANDROID_APP}-v2:`;
const LOGGED_TOKEN_LENGTH = 16;

/** Joins the app to the device's notification service. */
class PushNotificationsSingleton {
  /** Only the first token of a process is stored. */
  private configured = false;
  private subscriptions: Subscription[] = [];

  /** Without a server there is nothing to be notified of yet: then the sign-in screen asks for the permission. */
  init(hasCredentials: boolean): void {
    logDebug('PushNotifications: Initializing');
    this.cleanup();
    this.subscriptions = [
      notifications.onOpened(onNotificationOpened),
      notifications.onRegistered(({deviceToken}) => this.onRemoteNotificationsRegistered(deviceToken)),
      notifications.onReceivedBackground((notice, done) =>
        startDetached(onNotificationReceivedBackground(notice).then(done), 'Answering a notification'),
      ),
      notifications.onReceivedForeground(onNotificationReceivedForeground),
      notifications.onRegistrationFailed((error) => logDebug('Notification registration failed', error)),
      notifications.onRegistrationDenied(() => logDebug('Notification registration denied')),
    ];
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

  private onRemoteNotificationsRegistered(token: string) {
    if (this.configured) {
      return;
    }
    this.configured = true;
    startDetached(storeDeviceToken(TOKEN_PREFIX + token), 'Storing the device token');
    logDebug('Notification token registered', `${TOKEN_PREFIX}${token.slice(0, LOGGED_TOKEN_LENGTH)}...`);
  }
}

export const PushNotifications = new PushNotificationsSingleton();

function onNotificationOpened(notice: RawNotification, done: () => void) {
  const notification = convertToNotificationData(notice);
  // An unverified message may open, since its content comes from the server. Nothing else may act.
  if (!isUnverified(notice) || notification.payload.type === NOTIFICATION_TYPE.MESSAGE) {
    startDetached(processNotification(notification), 'Opening a notification');
  }
  done();
}

/** The device keeps the process alive until it has the result. */
async function onNotificationReceivedBackground(notice: RawNotification): Promise<BackgroundResult> {
  if (isUnverified(notice)) {
    logDebug('not handling background notification because it was not verified, ackId=', notice.payload?.ackId);
    return 'noData';
  }
  try {
    await processNotification(convertToNotificationData(notice, {userInteraction: false}));
    return 'newData';
  } catch (error) {
    logWarning('onNotificationReceivedBackground', error);
    return 'failed';
  }
}

function onNotificationReceivedForeground(notice: RawNotification, done: (show: Presentation) => void) {
  if (isUnverified(notice)) {
    logDebug('not handling foreground notification because it was not verified, ackId=', notice.payload?.ackId);
    return;
  }
  const state = appState.current();
  const foreground = state === 'active' && device.isMainActivity();
  const notification = {...convertToNotificationData(notice, {userInteraction: false}), foreground};
  if (state !== 'inactive') {
    startDetached(processNotification(notification), 'Handling a notification');
  }
  // A call rings by itself, and what was read elsewhere is no news.
  const isNews = notification.payload.type !== NOTIFICATION_TYPE.CLEAR;
  done({alert: false, badge: true, sound: isNews && !(foreground && isCallsStartedMessage(notification.payload))});
}
