import {nameMirror} from './name_mirror';

// Table names and row ids are stored on people's devices: none of them may ever change.

export const QX_TABLES = {
  APP: {
    GLOBAL: 'Global',
    INFO: 'Info',
    SERVERS: 'Servers',
  },
  SERVER: {
    CATEGORY: 'Category',
    CATEGORY_CHANNEL: 'CategoryChannel',
    CHANNEL: 'Channel',
    CHANNEL_BOOKMARK: 'ChannelBookmark',
    CHANNEL_INFO: 'ChannelInfo',
    CHANNEL_MEMBERSHIP: 'ChannelMembership',
    CONFIG: 'Config',
    CUSTOM_EMOJI: 'CustomEmoji',
    CUSTOM_PROFILE_ATTRIBUTE: 'CustomProfileAttribute',
    CUSTOM_PROFILE_FIELD: 'CustomProfileField',
    DRAFT: 'Draft',
    FILE: 'File',
    GROUP: 'Group',
    GROUP_CHANNEL: 'GroupChannel',
    GROUP_MEMBERSHIP: 'GroupMembership',
    GROUP_TEAM: 'GroupTeam',
    MY_CHANNEL: 'MyChannel',
    MY_CHANNEL_SETTINGS: 'MyChannelSettings',
    MY_TEAM: 'MyTeam',
    POST: 'Post',
    POSTS_IN_CHANNEL: 'PostsInChannel',
    POSTS_IN_THREAD: 'PostsInThread',
    PREFERENCE: 'Preference',
    PROPERTY_FIELD: 'PropertyField',
    PROPERTY_VALUE: 'PropertyValue',
    REACTION: 'Reaction',
    ROLE: 'Role',
    SCHEDULED_POST: 'ScheduledPost',
    SYSTEM: 'System',
    TEAM: 'Team',
    TEAM_CHANNEL_HISTORY: 'TeamChannelHistory',
    TEAM_MEMBERSHIP: 'TeamMembership',
    TEAM_SEARCH_HISTORY: 'TeamSearchHistory',
    TEAM_THREADS_SYNC: 'TeamThreadsSync',
    THREAD: 'Thread',
    THREADS_IN_TEAM: 'ThreadInTeam',
    THREAD_PARTICIPANT: 'ThreadParticipant',
    USER: 'User',
  },
} as const;

export const AGENTS_TABLES = {
  AI_BOT: 'AiBot',
  AI_THREAD: 'AiThread',
} as const;

export const BOARDS_TABLES = {
  BOARD_VIEW: 'BoardView',
} as const;

export const TACTORA_TABLES = {
  TACTORA_CHECKLIST: 'TactoraChecklist',
  TACTORA_CHECKLIST_ITEM: 'TactoraChecklistItem',
  TACTORA_RUN: 'TactoraRun',
  TACTORA_RUN_ATTRIBUTE: 'TactoraRunPropertyField',
  TACTORA_RUN_ATTRIBUTE_VALUE: 'TactoraRunPropertyValue',
} as const;

/** The row ids of a server's System table. */
export const SYSTEM_IDENTIFIERS = nameMirror([
  'AGENTS_VERSION',
  'CLAIMED_SCHEDULED_POSTS',
  'COPIES_SEEN_AT',
  'CURRENT_CHANNEL_ID',
  'CURRENT_TEAM_ID',
  'CURRENT_USER_ID',
  'DATA_RETENTION_POLICIES',
  'DISCONNECTED_SINCE',
  'DRAFTS_IN_DOUBT',
  'EXPANDED_LINKS',
  'GIVEN_UP_POSTS',
  'GLOBAL_THREADS_TAB',
  'GRANULAR_DATA_RETENTION_POLICIES',
  'LAST_DATA_RETENTION_RUN',
  'LAST_DISMISSED_BANNER',
  'LAST_SEEN_TIME',
  'LAST_SERVER_VERSION_CHECK',
  'LAST_UNREAD_CHANNEL_ID',
  'LICENSE',
  'OFFLINE_SINCE',
  'ONLY_UNREADS',
  'PEOPLE_KNOWN_UNTIL',
  'PUSH_VERIFICATION_STATUS',
  'RECENT_CUSTOM_STATUS',
  'RECENT_MENTIONS',
  'RECENT_REACTIONS',
  'RUNNING_COMMANDS',
  'SESSION_EXPIRATION',
  'TACTORAS_VERSION',
  'TEAM_HISTORY',
  'UNREPORTED_READS',
  'WEBSOCKET',
]);
export type SystemIdentifier = keyof typeof SYSTEM_IDENTIFIERS;

/**
 * The row ids of the app's Global table. ENDING_SESSION and the two that begin with PUSH are prefixes of one row for
 * each server.
 */
export const GLOBAL_IDENTIFIERS = nameMirror([
  'CACHE_MIGRATION',
  'DEVICE_TOKEN',
  'DONT_ASK_FOR_REVIEW',
  'ENDING_SESSION',
  'FIRST_LAUNCH',
  'LAST_ASK_FOR_REVIEW',
  'LAST_VIEWED_CHANNEL',
  'LAST_VIEWED_TEAM',
  'LAST_VIEWED_THREAD',
  'ONBOARDING',
  'PICK_PLACE',
  'PUSH_DISABLED_ACK',
  'PUSH_SIGNING_KEY',
  'VOIP_DEVICE_TOKEN',
]);

export const MIGRATION_EVENTS = nameMirror(['MIGRATION_ERROR', 'MIGRATION_STARTED', 'MIGRATION_SUCCESS']);
