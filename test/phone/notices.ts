import {randomUUID} from 'node:crypto';

import type {ChatServer} from '@chat_server/server';

import type {Behaviour} from './expo';

/** The data of a push, as the push service delivers it. */
export type Push = Record<string, string>;

type Local = {title?: string; body?: string; data?: Push};
type Content = {
  title?: string | null;
  body?: string | null;
  subtitle?: string | null;
  categoryIdentifier?: string;
  data?: Push;
  dataString?: string;
};
type Behaviours = {shouldShowBanner: boolean; shouldShowList: boolean; shouldPlaySound: boolean};
type Action = {identifier: string; buttonTitle: string};

/** One notice in the system's list, as the user sees it. */
export type Notice = {
  title: string;
  text: string;
  subtitle?: string;
  actions: string[];
  kind?: string;
  date: number;
  request: Request;
};
type RemoteMessage = {data: Push; sentTime: number};
type Request = {identifier: string; content: Content; trigger: {type: string; remoteMessage?: RemoteMessage} | null};

/** The part of a run of the app that notices need. */
type Receiver = {
  isInFront: () => boolean;
  emit: (name: string, payload: object) => void;
  tellToken: (token: string) => void;
  catchUp: () => void;
};

const TOKEN = 'phone-token';
const DEFAULT_ACTION = 'expo.modules.notifications.actions.DEFAULT';

/** On some versions it is 50. */
const MOST_NOTICES = 25;

/** Firebase's own fields begin with this. `RemoteMessage.data` leaves them out. */
const FIREBASE = 'gcm.n.';

export type Notices = ReturnType<typeof createNotices>;

/**
 * The system's list of notices, and the way of a push to it and to the app. It goes on when the app ends. It does what
 * the Kotlin code of expo-notifications and expo-task-manager does behind our own NoticeService.
 */
export function createNotices(startAlone: () => void) {
  let app: Receiver | undefined;
  let texts: string | undefined;
  let task: string | undefined;
  let lastResponse: object | null = null;
  let delivered: Notice[] = [];
  const waiting: object[] = [];
  const running = new Set<string>();
  const asked = new Map<string, Request>();
  const categories = new Map<string, Action[]>();
  const kinds = new Map<string, string>();

  /**
   * Does as NoticeService.kt: adds Firebase's own fields to a push, and drops it if the app does not know its server.
   */
  function complete(all: Push): Push | undefined {
    const push: Push = Object.fromEntries(Object.entries(all).filter(([, text]) => text !== ''));
    const servers: Record<string, Record<string, Push>> | undefined = texts && JSON.parse(texts);
    const names = [push.server_url, push.server_id].filter(Boolean);
    const server = names.map((name) => servers?.[name]).find(Boolean);
    if (servers && !server && names.length > 0) {
      return undefined;
    }
    const {categoryId: _category, message, ...others} = all;
    return {
      ...others,
      ...(push.type !== 'clear' && {message, [`${FIREBASE}title`]: push.channel_name}),
      tag: push.post_id,
      ...(server?.[push.sub_type] ?? server?.[push.type]),
      ...(!push.channel_id && {categoryId: ''}),
    };
  }

  /** Does as RemoteNotificationContent.kt and NotificationSerializer.java. */
  function requestOf(push: Push): Request {
    const data = Object.fromEntries(
      Object.entries(push).filter(([key, text]) => text !== undefined && !key.startsWith(FIREBASE)),
    );
    const content = {
      title: push[`${FIREBASE}title`] ?? push.title ?? null,
      body: push[`${FIREBASE}body`] ?? push.message ?? null,
      subtitle: push.subtitle ?? null,
      categoryIdentifier: push.categoryId,
      data,
    };
    const remoteMessage = {data, sentTime: Date.now()};
    return {identifier: push.tag ?? randomUUID(), content, trigger: {type: 'push', remoteMessage}};
  }

  /** Does as ExpoHandlingDelegate.kt: an open app decides what to show. Otherwise a notice with any text is shown. */
  function receive(request: Request) {
    if (app?.isInFront()) {
      asked.set(request.identifier, request);
      app.emit('onHandleNotification', {id: request.identifier, notification: {date: Date.now(), request}});
    } else if (request.content.title || request.content.body) {
      present(request);
    }
  }

  /**
   * Does as ExpoPresentationDelegate.kt. The sound of a notice that is not shown is played whatever the user has set.
   * The system refuses notices beyond a certain number.
   */
  function present(request: Request, behaviour?: Behaviours) {
    const {title, body, subtitle, categoryIdentifier, data} = request.content;
    const isShown = !behaviour || behaviour.shouldShowBanner || behaviour.shouldShowList;
    if (isShown) {
      dismiss(request.identifier);
      if (delivered.length >= MOST_NOTICES) {
        return;
      }
    }
    if ((!behaviour || behaviour.shouldPlaySound) && !(isShown && state.isSilenced)) {
      state.alarms += 1;
    }
    if (isShown) {
      const actions = categories.get(categoryIdentifier ?? '') ?? [];
      delivered.push({
        title: title ?? '',
        text: body ?? '',
        ...(subtitle && {subtitle}),
        actions: actions.map(({buttonTitle}) => buttonTitle),
        kind: kinds.get(data?.channelId ?? ''),
        date: Date.now(),
        request,
      });
    }
  }

  const dismiss = (identifier: string) => {
    delivered = delivered.filter(({request}) => request.identifier !== identifier);
  };

  /** Does as TaskService.java: if the app does not run, it is started without drawing anything. */
  function runTask(data: object) {
    if (!task) {
      return;
    }
    const eventId = randomUUID();
    running.add(eventId);
    const event = {data, error: null, executionInfo: {eventId, taskName: task}};
    if (app) {
      app.catchUp();
      app.emit('TaskManager.executeTask', event);
    } else {
      waiting.push(event);
      startAlone();
    }
  }

  /** Does as ExpoHandlingDelegate.kt: an action reaches an app in the background twice. */
  function respond({date, request}: Notice, actionIdentifier: string, userText?: string) {
    const notification = {date, request};
    const response = {actionIdentifier, notification, ...(userText !== undefined && {userText})};
    const isHeard = app !== undefined;
    if (actionIdentifier !== DEFAULT_ACTION && !app?.isInFront()) {
      runTask(response);
    }
    lastResponse = response;
    if (isHeard) {
      app?.emit('onDidReceiveNotificationResponse', response);
    }
  }

  const state = {
    /** How many times the phone has made a sound. */
    alarms: 0,

    /** Whether the user has chosen no sound for our notices. */
    isSilenced: false,

    /** Whether no token is to be had. Firebase goes on trying by itself, and tells the app later. */
    isPushServiceDown: false,
    tellToken: () => app?.tellToken(TOKEN),
    list: () => delivered,
    kinds,
    /** How the app has told the phone to show notices, as JSON. */
    looks: () => texts,

    /** The notices that wait for their time. */
    scheduled: new Set<string>(),

    /** Whether the app is still at work for a push. */
    isBusy: () => running.size > 0,
    push(push: Push) {
      const completed = complete(push);
      if (completed) {
        const request = requestOf(completed);
        receive(request);
        runTask({...request.trigger?.remoteMessage, notification: null});
      }
    },
    tap(notice: Notice) {
      dismiss(notice.request.identifier);
      respond(notice, DEFAULT_ACTION);
    },
    reply(notice: Notice, text: string) {
      const [action] = categories.get(notice.request.content.categoryIdentifier ?? '') ?? [];
      respond(notice, action.identifier, text);
    },

    /** Called with each new run of the app, and with nothing when it has ended. */
    connect(receiver: Receiver | undefined) {
      app = receiver;
      waiting.splice(0).forEach((event) => receiver?.emit('TaskManager.executeTask', event));
      if (!receiver) {
        lastResponse = null;
        running.clear();
      }
    },
    modules: (): Record<string, Behaviour> => ({
      ExpoBackgroundNotificationTasksModule: {registerTaskAsync: (name: string) => void (task = name)},
      ExpoNotificationCategoriesModule: {
        setNotificationCategoryAsync: (id: string, actions: Action[]) => void categories.set(id, actions),
      },
      ExpoNotificationChannelManager: {
        setNotificationChannelAsync: (id: string, {name}: {name: string}) => void kinds.set(id, name),
        getNotificationChannelAsync: (id: string) =>
          kinds.has(id) ? {id, importance: 6, sound: state.isSilenced ? null : 'default'} : null,
      },
      ExpoNotificationPresenter: {
        getPresentedNotificationsAsync: () => delivered.map(({date, request}) => ({date, request})),
        dismissNotificationAsync: dismiss,
      },
      ExpoNotificationScheduler: {
        scheduleNotificationAsync(identifier: string, {title, body, data}: Local, trigger: {type: string} | null) {
          if (trigger?.type === 'date') {
            state.scheduled.add(identifier);
          } else {
            const content = {title, body, dataString: JSON.stringify(data ?? {})};
            receive({identifier, content, trigger});
          }
        },
        cancelScheduledNotificationAsync: (identifier: string) => void state.scheduled.delete(identifier),
      },
      ExpoNotificationsEmitter: {
        getLastNotificationResponse: () => lastResponse,
        clearLastNotificationResponse: () => void (lastResponse = null),
      },
      ExpoNotificationsHandlerModule: {
        handleNotificationAsync(id: string, behaviour: Behaviours) {
          const request = asked.get(id);
          asked.delete(id);
          if (request) {
            present(request, behaviour);
          }
        },
      },
      ExpoPushTokenManager: {
        /** Does as PushTokenModule.kt, which tells the token by its event, too. */
        getDevicePushTokenAsync() {
          if (state.isPushServiceDown) {
            throw new Error('Fetching the token failed: java.io.IOException: SERVICE_NOT_AVAILABLE');
          }
          state.tellToken();
          return TOKEN;
        },
      },
      ExpoTaskManager: {
        EVENT_NAME: 'TaskManager.executeTask',
        notifyTaskFinishedAsync: (_name: string, {eventId}: {eventId: string}) => void running.delete(eventId),
      },
    }),
    setTexts: (servers: string) => void (texts = servers),
  };
  return state;
}

/** The push of a message in alice's and bob's channel, unless told otherwise. */
export const pushOf = (server: ChatServer, fields: Push = {}): Push => ({
  type: 'message',
  version: 'v2',
  server_id: String(server.state.config.DiagnosticId),
  channel_id: 'channel',
  channel_name: 'Channel',
  sender_name: 'bob',
  team_id: 'team',
  root_id: '',
  sub_type: '',
  is_crt_enabled: 'true',
  ...fields,
});
