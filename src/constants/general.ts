import {DAY, MINUTE} from './durations';

const SPECIAL_MENTIONS: ReadonlySet<string> = new Set(['all', 'channel', 'here']);
const STATUS_COMMANDS: readonly string[] = ['offline', 'away', 'online', 'dnd'];
const DEFAULT_AUTOLINKED_URL_SCHEMES: readonly string[] = ['http', 'https', 'ftp', 'mailto', 'tel', 'tavrinelle'];
const AUTOCOMPLETE_SPLIT_CHARACTERS: readonly string[] = ['.', '-', '_'];

export const General = {
  PAGE_SIZE_DEFAULT: 60,
  POST_CHUNK_SIZE: 60,
  POST_AROUND_CHUNK_SIZE: 10,
  CHANNELS_CHUNK_SIZE: 50,
  CHANNEL_MEMBERS_CHUNK_SIZE: 200,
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
  OPEN_BOARD: 'BO',
  PRIVATE_BOARD: 'BP',
  MAX_USERS_IN_GM: 7,
  MIN_USERS_IN_GM: 3,
  CHANNEL_USER_ROLE: 'channel_user',
  /** The value of `mark_unread` that mutes a channel. */
  MENTION: 'mention',
  /** Any other value of `RestrictDirectMessage` keeps direct messages within the team. */
  RESTRICT_DIRECT_MESSAGE_ANY: 'any',

  TEAMMATE_NAME_DISPLAY: {
    SHOW_USERNAME: 'username',
    SHOW_NICKNAME_FULLNAME: 'nickname_full_name',
    SHOW_FULLNAME: 'full_name',
  },
  /** Mentions that name no user. */
  SPECIAL_MENTIONS,
  DEFAULT_AUTOLINKED_URL_SCHEMES,
  /** A search also finds the part of a username that follows one of these. */
  AUTOCOMPLETE_SPLIT_CHARACTERS,
  /** The pause in typing after which a search starts. */
  SEARCH_TIMEOUT_MILLISECONDS: 500,

  TIME_TO_FIRST_REVIEW: 14 * DAY,
  TIME_TO_NEXT_REVIEW: 90 * DAY,
  NPS_PLUGIN_ID: 'com.tavrinelle.nps',
  NPS_PLUGIN_BOT_USERNAME: 'feedbackbot',
} as const;
