import {THEMES} from './themes';

/** Preferences of any other category are never stored. */
export const CATEGORIES_TO_KEEP = {
  ADVANCED_SETTINGS: 'advanced_settings',
  AGENTS: 'agents',
  CHANNEL_APPROXIMATE_VIEW_TIME: 'channel_approximate_view_time',
  CHANNEL_OPEN_TIME: 'channel_open_time',
  DIRECT_CHANNEL_SHOW: 'direct_channel_show',
  GROUP_CHANNEL_SHOW: 'group_channel_show',
  DISPLAY_SETTINGS: 'display_settings',
  EMOJI: 'emoji',
  NOTIFICATIONS: 'notifications',
  SAVED_POST: 'flagged_post',
  SIDEBAR_SETTINGS: 'sidebar_settings',
  TEAMS_ORDER: 'teams_order',
  THEME: 'theme',
  SYSTEM_NOTICE: 'system_notice',
} as const;

export type KeptCategory = (typeof CATEGORIES_TO_KEEP)[keyof typeof CATEGORIES_TO_KEEP];

/** The server's own words for what it keeps of a user's choices, and ours for their defaults. */
export const Preferences = {
  CATEGORIES: {...CATEGORIES_TO_KEEP, FAVORITE_CHANNEL: 'favorite_channel'},
  NOTICES: {GM_AS_DM: 'GMasDM'},
  THEMES,

  COLLAPSED_REPLY_THREADS: 'collapsed_reply_threads',
  COLLAPSED_REPLY_THREADS_OFF: 'off',
  COLLAPSED_REPLY_THREADS_ON: 'on',
  COMMENTS: 'comments',
  COMMENTS_ANY: 'any',
  COMMENTS_ROOT: 'root',
  COMMENTS_NEVER: 'never',
  EMAIL: 'email',
  /** Holds one of the intervals below, in seconds. */
  EMAIL_INTERVAL: 'email_interval',
  INTERVAL_FIFTEEN_MINUTES: 900,
  INTERVAL_HOUR: 3600,
  INTERVAL_IMMEDIATE: 30,
  INTERVAL_NEVER: 0,
  INTERVAL_NOT_SET: -1,
  NAME_NAME_FORMAT: 'name_format',
  DISPLAY_PREFER_NICKNAME: 'nickname_full_name',
  DISPLAY_PREFER_FULL_NAME: 'full_name',
  DISPLAY_PREFER_USERNAME: 'username',
  EMOJI_SKINTONE: 'emoji_skintone',
  SELECTED_AGENT: 'selected_agent',
  LINK_PREVIEW_DISPLAY: 'link_previews',
  MENTION_KEYS: 'mention_keys',
  USE_MILITARY_TIME: 'use_military_time',
  CHANNEL_SIDEBAR_ORGANIZATION: 'channel_sidebar_organization',
  CHANNEL_SIDEBAR_LIMIT_DMS: 'limit_visible_dms_gms',
  CHANNEL_SIDEBAR_LIMIT_DMS_DEFAULT: 20,
  CHANNEL_SIDEBAR_GROUP_UNREADS: 'show_unread_section',
  AUTOCLOSE_DMS_ENABLED: 'after_seven_days',
  ADVANCED_FILTER_JOIN_LEAVE: 'join_leave',
  ADVANCED_CODE_BLOCK_ON_CTRL_ENTER: 'code_block_ctrl_enter',
  ADVANCED_SEND_ON_CTRL_ENTER: 'send_on_ctrl_enter',
  ATTACH_APP_LOGS: 'attach_app_logs',
} as const;
