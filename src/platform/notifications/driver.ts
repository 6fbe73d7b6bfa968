import * as Expo from 'expo-notifications';
import {defineTask} from 'expo-task-manager';
import {AppState} from 'react-native';

import {NOTIFICATION_SUB_TYPE} from '@/constants/push_notification';
import {deviceBridge} from '@/platform/device_bridge';
import {startDetached} from '@/utils/detached';
import {withTimeLimit} from '@/utils/promises';
import {ensureString} from '@/utils/type_tests';

import {isInScope, isOfOtherServer, nextNoticeId, signals, subscriptions} from './common';
import type {BackgroundResult, Notifications, Presentation, RawNotification} from './index';

const BACKGROUND_TASK = 'received-notification';

/** These ids are stored on phones, so they must not change. */
const CHANNEL = 'messages';
const REPLY_CATEGORY = 'CAN_REPLY';
const REPLY_ACTION = 'REPLY_ACTION';

// The system gives up on us soon after these.
const FOREGROUND_TIME_LIMIT = 2500;
const BACKGROUND_TIME_LIMIT = 25_000;

/**
 * While 50 notices of an app are shown, on some versions 25, the system drops every further one, even that of a call.
 * So the oldest messages make room.
 */
const MOST_MESSAGES = 20;

const HIDDEN: Presentation = {alert: false, sound: false, badge: false};

const TASK_RESULTS = {
  newData: Expo.BackgroundNotificationTaskResult.NewData,
  noData: Expo.BackgroundNotificationTaskResult.NoData,
  failed: Expo.BackgroundNotificationTaskResult.Failed,
};

let isRegistered = false;
let launchingTap: RawNotification | undefined;
let lastRemoval: Promise<unknown> = Promise.resolve();

/**
 * The replies that were handled or are being handled. The library reports a reply both as an event and to the
 * background task, and a closed app gets only the latter.
 */
const replies = new Map<string, Promise<unknown>>();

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
    if (!tap || tap.actionIdentifier === REPLY_ACTION) {
      return undefined;
    }
    launchingTap = toTapped(tap.notification);
    return launchingTap;
  },
  post({title, body, payload, fireDate}) {
    const id = nextNoticeId();
    const scheduling = Expo.scheduleNotificationAsync({
      identifier: String(id),
      content: {title, body, data: payload},
      trigger: fireDate
        ? {type: Expo.SchedulableTriggerInputTypes.DATE, date: fireDate, channelId: CHANNEL}
        : {channelId: CHANNEL},
    });
    startDetached(scheduling, 'Posting a notification');
    return id;
  },
  cancel(id) {
    const cancelling = [Expo.cancelScheduledNotificationAsync(String(id)), Expo.dismissNotificationAsync(String(id))];
    startDetached(Promise.all(cancelling), 'Cancelling a notification');
  },
  async describe(servers, {kind, message, call, reply}) {
    // The names of these fields are read by Firebase's and the library's Kotlin.
    const looks = servers.map(({serverName, isOpen}) => {
      const common = {channelId: CHANNEL, subtitle: serverName};
      const closed = {...common, 'gcm.n.title': '', 'gcm.n.body': message};
      return {
        message: isOpen ? {...common, categoryId: REPLY_CATEGORY} : closed,
        calls: isOpen ? {...common, 'gcm.n.body': call} : {...closed, 'gcm.n.body': call},
        session: common,
        clear: {},
      };
    });
    const named = servers.flatMap(({serverUrl, serverId}, index) =>
      [serverUrl, serverId].map((name) => [name, looks[index]]),
    );
    deviceBridge?.setNoticeTexts(JSON.stringify(Object.fromEntries(named)));
    // While the user was signed out of a server, its pushes may still have been shown.
    removeDelivered((notices) => notices.filter((notice) => isOfOtherServer(notice, servers)));
    await Expo.setNotificationChannelAsync(CHANNEL, {
      name: kind,
      importance: Expo.AndroidImportance.HIGH,
      enableVibrate: true,
    });
    await Expo.setNotificationCategoryAsync(REPLY_CATEGORY, [
      {
        identifier: REPLY_ACTION,
        buttonTitle: reply.title,
        textInput: {submitButtonTitle: reply.button, placeholder: reply.placeholder},
        options: {opensAppToForeground: false, isAuthenticationRequired: true},
      },
    ]);
  },
  removeDelivered: (scope, isGone = async () => true) =>
    removeDelivered(async (notices) => {
      const inScope = notices.filter((notice) => isInScope(notice, scope));
      const answers = await Promise.all(inScope.map(isGone));
      return inScope.filter((_, index) => answers[index]);
    }),
};

Expo.addNotificationResponseReceivedListener((response) => {
  const notice = toTapped(response.notification);
  if (response.actionIdentifier === REPLY_ACTION) {
    startDetached(reply(response), 'Answering a notification');
  } else if (notice.identifier !== launchingTap?.identifier) {
    signals.opened.emit(notice, Expo.clearLastNotificationResponse);
  }
});

// The library tells each token here, also one that the push service could only give later.
Expo.addPushTokenListener(({data}) => {
  isRegistered = true;
  signals.registered.emit({deviceToken: data});
});

Expo.setNotificationHandler({
  async handleNotification(notification) {
    const answer = new Promise<Presentation>((done) => signals.receivedForeground.emit(toRaw(notification), done));
    const {alert, sound, badge} = await withTimeLimit(answer, FOREGROUND_TIME_LIMIT).catch(() => HIDDEN);
    const shouldPlaySound = sound && (await mayMakeSound());
    return {shouldShowBanner: alert, shouldShowList: alert, shouldPlaySound, shouldSetBadge: badge};
  },
});

// At the top level, since the system also starts the bundle for this task alone.
defineTask<Expo.NotificationTaskPayload>(BACKGROUND_TASK, async ({data: push, executionInfo}) => {
  try {
    if ('actionIdentifier' in push) {
      await withTimeLimit(reply(push), BACKGROUND_TIME_LIMIT);
      return TASK_RESULTS.newData;
    }
    if (AppState.currentState === 'active') {
      return TASK_RESULTS.noData;
    }
    removeDelivered((notices) => notices.filter(isPushedMessage).slice(MOST_MESSAGES));
    const notice = {
      identifier: executionInfo.eventId,
      body: ensureString(push.data.message),
      payload: push.data,
      // Missing in the library's type, which describes another platform's pushes.
      sentAt: (push as {sentTime?: number}).sentTime,
    };
    const answer = new Promise<BackgroundResult>((done) => signals.receivedBackground.emit(notice, done));
    const result = await withTimeLimit(answer, BACKGROUND_TIME_LIMIT);
    // The process may end with the task, so the notices must have been removed before.
    await lastRemoval;
    return TASK_RESULTS[result];
  } catch {
    return TASK_RESULTS.failed;
  }
});

/**
 * Whether our notices may make a sound. The library does not ask when it plays the sound of one that it does not show.
 */
async function mayMakeSound() {
  const [{granted}, kind] = await Promise.all([Expo.getPermissionsAsync(), Expo.getNotificationChannelAsync(CHANNEL)]);
  // Before Android 8 there are no kinds of notices.
  return granted && (!kind || (kind.sound !== null && kind.importance >= Expo.AndroidImportance.DEFAULT));
}

/** Fails in a build that was made without the push service's settings file, and while that service is out of reach. */
async function register() {
  await Expo.registerTaskAsync(BACKGROUND_TASK);
  await Expo.getDevicePushTokenAsync();
}

function isPushedMessage({payload, sentAt}: RawNotification) {
  return sentAt !== undefined && payload?.sub_type !== NOTIFICATION_SUB_TYPE.CALLS;
}

function reply({notification, userText = ''}: Expo.NotificationResponse): Promise<unknown> {
  const notice = toTapped(notification);
  const key = `${notice.identifier} ${userText}`;
  const sending =
    replies.get(key) ??
    new Promise<void>((done) => signals.replied.emit(notice, userText, done)).then(() => lastRemoval);
  replies.set(key, sending);
  return sending;
}

/** `choose` is given all notices in the device's list, the newest first. */
function removeDelivered(choose: (notices: RawNotification[]) => RawNotification[] | Promise<RawNotification[]>) {
  const remove = async () => {
    const notices = (await Expo.getPresentedNotificationsAsync()).sort((one, other) => other.date - one.date);
    const gone = await choose(notices.map(toRaw));
    await Promise.all(gone.map(({identifier}) => Expo.dismissNotificationAsync(identifier)));
  };
  const removal = remove();
  startDetached(removal, 'Removing notifications');
  lastRemoval = Promise.allSettled([lastRemoval, removal]);
}

/**
 * Reads a tapped notice, and gives it an identifier of its own. An urgent message rings again and again under the same
 * one, and each time its notice can be opened and answered.
 */
function toTapped(notification: Expo.Notification): RawNotification {
  return {...toRaw(notification), identifier: `${notification.request.identifier} ${notification.date}`};
}

function toRaw({request: {identifier, content, trigger}}: Expo.Notification): RawNotification {
  const pushed = trigger && 'remoteMessage' in trigger ? trigger.remoteMessage : undefined;
  return {
    identifier,
    title: content.title ?? undefined,
    body: content.body ?? undefined,
    payload: {...pushed?.data, ...content.data},
    sentAt: pushed?.sentTime,
  };
}
