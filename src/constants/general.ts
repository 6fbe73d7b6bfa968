import {DAY, MINUTE} from './durations';

const STATUS_COMMANDS: readonly string[] = ['offline', 'away', 'online', 'dnd'];
const AUTOCOMPLETE_SPLIT_CHARACTERS: readonly string[] = ['.', '-', '_'];

export const General = {
  PAGE_SIZE_DEFAULT: 60,
  POST_CHUNK_SIZE: 60,
  POST_AROUND_CHUNK_SIZE: 10,
  CHANNELS_CHUNK_SIZE: 50,
  /** A page of threads. */
  CRT_CHUNK_SIZE: 60,
  PROFILE_CHUNK_SIZE: 100,
  AUTOCOMPLETE_LIMIT_DEFAULT: 25,
  MAX_GROUP_CHANNELS_FOR_PROFILES: 50,
  MAX_GET_ROLES_BY_NAMES: 100,
  MAX_IDS_PER_STATUS_REQUEST: 200,
  MAX_IDS_PER_PROFILES_REQUEST: 100,

  OUT_OF_OFFICE: 'ooo',
  OFFLINE: 'offline',
  AWAY: 'away',
  ONLINE: 'online',
  DND: 'dnd',
  /** The slash commands that set a status. */
  STATUS_COMMANDS,
  /** Between two requests for the statuses of all stored users. */
  STATUS_INTERVAL: MINUTE,

  DEFAULT_CHANNEL: 'town-square',
  DM_CHANNEL: 'D',
  OPEN_CHANNEL: 'O',
  PRIVATE_CHANNEL: 'P',
  GM_CHANNEL: 'G',
  MAX_USERS_IN_GM: 7,
  CHANNEL_USER_ROLE: 'channel_user',
  /** The value of `mark_unread` that mutes a channel. */
  MENTION: 'mention',
  /** Any other value of `RestrictDirectMessage` keeps direct messages within the team. */
  RESTRICT_DIRECT_MESSAGE_ANY: 'any',

  TEAMMATE_NAME_DISPLAY: {
    SHOW_NICKNAME_FULLNAME: 'nickname_full_name',
    SHOW_FULLNAME: 'full_name',
  },
  /** Mentions that name no user. */
  SPECIAL_MENTIONS: ['all', 'channel', 'here'],
  /** A search also finds the part of a username that follows one of these. */
  AUTOCOMPLETE_SPLIT_CHARACTERS,
  /** The pause in typing after which a search starts. */
  SEARCH_TIMEOUT_MILLISECONDS: 500,

  TIME_TO_FIRST_REVIEW: 14 * DAY,
  TIME_TO_NEXT_REVIEW: 90 * DAY,
  NPS_PLUGIN_ID: 'com.tavrinelle.nps',
} as const;
