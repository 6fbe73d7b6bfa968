import * as Expo from 'expo-notifications';
import {defineTask} from 'expo-task-manager';
import {AppState} from 'react-native';

import {startDetached} from '@/utils/detached';
import {withTimeLimit} from '@/utils/promises';
import {ensureString} from '@/utils/type_tests';

import {isInScope, nextNoticeId, signals, subscriptions} from './common';
import type {BackgroundResult, Notifications, NoticeScope, Presentation, RawNotification} from './index';

const BACKGROUND_TASK = 'received-notification';

// The system gives up on us soon after these.
const FOREGROUND_TIME_LIMIT = 2500;
const BACKGROUND_TIME_LIMIT = 25_000;

const HIDDEN: Presentation = {alert: false, sound: false, badge: false};

const TASK_RESULTS = {
  newData: Expo.BackgroundNotificationTaskResult.NewData,
  noData: Expo.BackgroundNotificationTaskResult.NoData,
  failed: Expo.BackgroundNotificationTaskResult.Failed,
};

let isRegistered = false;
let launchingIdentifier: string | undefined;

export const driver: Notifications = {
  ...subscriptions,
  receivesPush: true,
  register: () => startDetached(register().catch(signals.registrationFailed.emit), 'Registering for notifications'),
  isRegistered: async () => isRegistered,
  async checkPermission() {
    const {granted, canAskAgain} = await Expo.getPermissionsAsync();
    if (granted) {
      return 'granted';
    }
    return canAskAgain ? 'denied' : 'blocked';
  },
  async requestPermissions() {
    const {granted} = await Expo.requestPermissionsAsync();
    if (!granted) {
      signals.registrationDenied.emit();
    }
    return granted;
  },
  async getInitialNotification() {
    const tap = Expo.getLastNotificationResponse();
    Expo.clearLastNotificationResponse();
    launchingIdentifier = tap?.notification.request.identifier;
    return tap ? toRaw(tap.notification) : undefined;
  },
  post({title, body, payload, fireDate}) {
    const id = nextNoticeId();
    const scheduling = Expo.scheduleNotificationAsync({
      identifier: String(id),
      content: {title, body, data: payload},
      trigger: fireDate ? {type: Expo.SchedulableTriggerInputTypes.DATE, date: fireDate} : null,
    });
    startDetached(scheduling, 'Posting a notification');
    return id;
  },
  cancel: (id) => startDetached(Expo.cancelScheduledNotificationAsync(String(id)), 'Cancelling a notification'),
  removeDelivered: (scope) => startDetached(removeDelivered(scope), 'Removing notifications'),
};

Expo.addNotificationResponseReceivedListener(({notification}) => {
  if (notification.request.identifier !== launchingIdentifier) {
    signals.opened.emit(toRaw(notification), Expo.clearLastNotificationResponse);
  }
});

Expo.setNotificationHandler({
  async handleNotification(notification) {
    const answer = new Promise<Presentation>((done) => signals.receivedForeground.emit(toRaw(notification), done));
    const {alert, sound, badge} = await withTimeLimit(answer, FOREGROUND_TIME_LIMIT).catch(() => HIDDEN);
    return {shouldShowBanner: alert, shouldShowList: alert, shouldPlaySound: sound, shouldSetBadge: badge};
  },
});

// At the top level, since the system also starts the bundle for this task alone.
defineTask<Expo.NotificationTaskPayload>(BACKGROUND_TASK, async ({data: push, executionInfo}) => {
  if ('actionIdentifier' in push || AppState.currentState === 'active') {
    return TASK_RESULTS.noData;
  }
  const notice = {identifier: executionInfo.eventId, body: ensureString(push.data.message), payload: push.data};
  const answer = new Promise<BackgroundResult>((done) => signals.receivedBackground.emit(notice, done));
  return TASK_RESULTS[await withTimeLimit(answer, BACKGROUND_TIME_LIMIT).catch(() => 'failed' as const)];
});

/** Fails in a build that was made without the push service's settings file. */
async function register() {
  const {data: deviceToken} = await Expo.getDevicePushTokenAsync();
  await Expo.registerTaskAsync(BACKGROUND_TASK);
  isRegistered = true;
  signals.registered.emit({deviceToken});
}

async function removeDelivered(scope: NoticeScope) {
  const notices = (await Expo.getPresentedNotificationsAsync()).map(toRaw).filter((notice) => isInScope(notice, scope));
  await Promise.all(notices.map(({identifier}) => Expo.dismissNotificationAsync(identifier)));
}

function toRaw({request: {identifier, content, trigger}}: Expo.Notification): RawNotification {
  const pushed = trigger && 'remoteMessage' in trigger ? trigger.remoteMessage?.data : undefined;
  return {
    identifier,
    title: content.title ?? undefined,
    body: content.body ?? undefined,
    payload: {...pushed, ...content.data},
  };
}
