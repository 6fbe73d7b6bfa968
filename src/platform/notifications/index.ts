import type {Permission} from '@/platform/permissions';
import type {Listen} from '@/platform/signal';

import {driver} from './driver';

export type RawNotification = {
  identifier: string;
  title?: string;
  body?: string;
  payload?: Record<string, unknown>;

  /** When it was sent, by the push service's clock. The app's own notices have no such time. */
  sentAt?: number;
};

export type LocalNotice = {title: string; body: string; payload: Record<string, string>; fireDate?: number};

/**
 * All notices of a server, those of one channel, or those of one thread, if they were sent `until` then. A push may
 * name its server by id alone.
 */
export type NoticeScope = {
  serverUrl: string;
  serverId?: string;
  channelId?: string;
  threadId?: string;
  until?: number;
};

/** How the device shows a server's messages by itself. */
export type NoticeLook = {
  serverUrl: string;
  serverId: string;

  /** Tells the servers apart where there are several. */
  serverName?: string;

  /** Whether the notice may say who wrote what, and be answered. */
  isOpen: boolean;
};

type NoticeTexts = {
  /** The name of our notices in the device's settings. */
  kind: string;
  message: string;
  call: string;
  reply: {title: string; button: string; placeholder: string};
};

export type BackgroundResult = 'newData' | 'noData' | 'failed';

export type Presentation = {alert: boolean; sound: boolean; badge: boolean};

export interface Notifications {
  /** False in a browser, to which no server can push. Its users get no warning about that. */
  receivesPush: boolean;

  /** The token comes by `onRegistered`. It is empty in a browser, which then forgets an earlier one. */
  register(): void;

  /** May reject. */
  isRegistered(): Promise<boolean>;
  checkPermission(): Promise<Permission>;
  requestPermissions(): Promise<boolean>;

  /** The tap that launched the app. */
  getInitialNotification(): Promise<RawNotification | undefined>;

  /** Shows the notice now or at its `fireDate`, and gives its id, which is never 0. */
  post(notice: LocalNotice): number;

  /** Withdraws the notice, whether it is shown already or not. */
  cancel(id: number): void;

  /**
   * How pushes are shown from now on, also while the app is ended. Those of other servers are dropped, and the ones
   * that are shown already are removed.
   */
  describe(servers: NoticeLook[], texts: NoticeTexts): Promise<void>;

  /**
   * Removes the notices of a scope. With `isGone`, only those for which it answers true. Never throws: a sign-out would
   * stop half-way.
   */
  removeDelivered(of: NoticeScope, isGone?: (notice: RawNotification) => Promise<boolean>): void;
  onOpened: Listen<[notice: RawNotification, done: () => void]>;

  /** The user has typed an answer into a notice. The device keeps the process alive until it is `done`. */
  onReplied: Listen<[notice: RawNotification, text: string, done: () => void]>;
  onRegistered: Listen<[{deviceToken: string}]>;
  onReceivedBackground: Listen<[notice: RawNotification, done: (result: BackgroundResult) => void]>;
  onReceivedForeground: Listen<[notice: RawNotification, done: (show: Presentation) => void]>;
  onRegistrationFailed: Listen<[error: unknown]>;
  onRegistrationDenied: Listen<[]>;
}

export const notifications: Notifications = driver;
