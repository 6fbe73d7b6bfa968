import type {Database} from '@/database/records/database';
import type {ClientConfig, ClientLicense} from '@/types/config';
import type {MentionPick} from '@/types/draft';

import type {SET_CUSTOM_STATUS_FAILURE} from './custom_status';
import {nameMirror} from './name_mirror';
import type {HomeTab, PaneScreen, ScreenName} from './screens';

export const Events = nameMirror([
  'ACCOUNT_SELECT_TABLET_VIEW',
  'ACTIVE_SCREEN',
  'ACTIVE_SERVER_CHANGED',
  'BLUR_AND_DISMISS_KEYBOARD',
  'CHANNEL_ARCHIVED',
  'CHANNEL_SWITCH',
  'CLOSE_BOTTOM_SHEET',
  'CLOSE_GALLERY',
  'CLOSE_INPUT_ACCESSORY_VIEW',
  'CONFIG_CHANGED',
  'CRT_TOGGLED',
  'DATABASE_CORRUPTION_DETECTED',
  'FILE_REJECTED',
  'LEAVE_CHANNEL',
  'LEAVE_TEAM',
  'LEFT_CHANNEL',
  'LICENSE_CHANGED',
  'LOADING_CHANNEL_POSTS',
  'MANAGE_USER_CHANGE_ROLE',
  'NOTIFICATION_ERROR',
  'POST_DELETED_FOR_CHANNEL',
  'POST_LIST_SCROLL_TO_BOTTOM',
  'REMOVE_USER_FROM_CHANNEL',
  'SEND_TO_POST_DRAFT',
  'SERVER_LOGOUT',
  'SERVER_VERSION_CHANGED',
  'SESSION_EXPIRED',
  'STORAGE_FULL',
  'SWIPEABLE',
  'TAB_BAR_VISIBLE',
  'TEAM_SWITCH',
  'USER_STOP_TYPING',
  'USER_TYPING',
]);

/** Every name that the app-wide emitter carries, with what its listeners are handed. */
export type AppEvents = {
  /** The empty string closes the pane. */
  ACCOUNT_SELECT_TABLET_VIEW: [screen: ScreenName | ''];
  ACTIVE_SCREEN: [screen: ScreenName];
  ACTIVE_SERVER_CHANGED: [{serverUrl: string; options?: ActiveServerOptions}];
  BLUR_AND_DISMISS_KEYBOARD: [];
  CHANNEL_ARCHIVED: [displayName?: string];
  CHANNEL_SWITCH: [isSwitching: boolean];
  CLIENT_CERTIFICATE_IMPORT_ERROR: [serverUrl: string];
  CLIENT_CERTIFICATE_MISSING: [serverUrl: string];
  CLOSE_BOTTOM_SHEET: [];
  CLOSE_GALLERY: [];
  CLOSE_INPUT_ACCESSORY_VIEW: [];
  CONFIG_CHANGED: [{serverUrl: string; config: ClientConfig}];
  CRT_TOGGLED: [isActiveServer: boolean];
  DATABASE_CORRUPTION_DETECTED: [{database: Database; error: unknown; source: string}];
  FILE_REJECTED: [{serverUrl: string; fileId: string}];
  /** The user was removed from the channel. */
  LEAVE_CHANNEL: [displayName?: string];
  LEAVE_TEAM: [displayName?: string];
  /** The user has left the channel by a command, or on another device. */
  LEFT_CHANNEL: [displayName?: string];
  LICENSE_CHANGED: [{serverUrl: string; license: ClientLicense}];
  LOADING_CHANNEL_POSTS: [{serverUrl: string; channelId: string; value: boolean}];
  MANAGE_USER_CHANGE_ROLE: [{userId: string; schemeAdmin: boolean}];
  MIGRATION_ERROR: [{dbName: string; error: unknown}];
  MIGRATION_STARTED: [{dbName: string}];
  MIGRATION_SUCCESS: [{dbName: string}];
  NAVIGATE_TO_TAB: [{screen: HomeTab; params?: object}];
  NAVIGATION_HOME: [screen: PaneScreen, params?: object];
  NOTIFICATION_ERROR: [kind: NotificationErrorKind];
  POST_DELETED_FOR_CHANNEL: [{serverUrl: string; channelId: string; teamId: string}];
  POST_LIST_SCROLL_TO_BOTTOM: [location: ScreenName];
  REMOVE_USER_FROM_CHANNEL: [userId: string];
  SEND_TO_POST_DRAFT: [{location: ScreenName; text: string; mentionPick?: MentionPick}];
  SERVER_LOGOUT: [{serverUrl: string; removeServer?: boolean; isEndedByServer?: boolean}];
  SERVER_VERSION_CHANGED: [{serverUrl: string; serverVersion: string}];
  SESSION_EXPIRED: [serverUrl: string];
  /** A write has failed for want of room. */
  STORAGE_FULL: [{database: Database; error: unknown}];
  /** The rows of all other servers close; the empty string closes every row. */
  SWIPEABLE: [serverUrl: string];
  TAB_BAR_VISIBLE: [isVisible: boolean];
  TAB_PRESSED: [];
  TEAM_SWITCH: [isSwitching: boolean];
  USER_STOP_TYPING: [Typing & {username?: string}];
  USER_TYPING: [Typing & {username: string}];
  [SET_CUSTOM_STATUS_FAILURE]: [];
};

export type ActiveServerOptions = {
  forceSwitch?: boolean;
  skipBiometricCheck?: boolean;
  skipJailbreakCheck?: boolean;
  skipMAMEnrollmentCheck?: boolean;
};

export type NotificationErrorKind = 'Team' | 'Channel' | 'Post' | 'Connection';

type Typing = {serverUrl: string; channelId: string; rootId?: string; userId: string; now: number};
