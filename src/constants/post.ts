import {MINUTE, SECOND} from './durations';

/** The server's own words, and those of its plugins. An ordinary message has an empty type. */
export const PostTypes = {
  ADD_BOT_TEAMS_CHANNELS: 'add_bot_teams_channels',
  ADD_GUEST_TO_CHANNEL: 'system_add_guest_to_chan',
  ADD_REMOVE: 'system_add_remove',
  ADD_TO_CHANNEL: 'system_add_to_channel',
  ADD_TO_TEAM: 'system_add_to_team',
  BURN_ON_READ: 'burn_on_read',
  CHANNEL_DELETED: 'system_channel_deleted',
  CHANNEL_UNARCHIVED: 'system_channel_restored',
  COMBINED_USER_ACTIVITY: 'system_combined_user_activity',
  CONVERT_CHANNEL: 'system_convert_channel',
  CUSTOM_CALLS: 'custom_calls',
  CUSTOM_CALLS_RECORDING: 'custom_calls_recording',
  CUSTOM_LLMBOT: 'custom_llmbot',
  CUSTOM_LLM_POSTBACK: 'custom_llm_postback',
  DISPLAYNAME_CHANGE: 'system_displayname_change',
  EPHEMERAL_ADD_TO_CHANNEL: 'system_ephemeral_add_to_channel',
  /** Seen by this user alone, and removed at the next launch. */
  EPHEMERAL: 'system_ephemeral',
  GUEST_JOIN_CHANNEL: 'system_guest_join_channel',
  HEADER_CHANGE: 'system_header_change',
  JOIN_CHANNEL: 'system_join_channel',
  JOIN_LEAVE: 'system_join_leave',
  JOIN_TEAM: 'system_join_team',
  LEAVE_CHANNEL: 'system_leave_channel',
  LEAVE_TEAM: 'system_leave_team',
  /** Sent with the command "/me". */
  ME: 'me',
  PURPOSE_CHANGE: 'system_purpose_change',
  REMOVE_FROM_CHANNEL: 'system_remove_from_channel',
  REMOVE_FROM_TEAM: 'system_remove_from_team',
  SHARED_CHANNEL_STATE: 'system_shared_chan_state',
  SYSTEM_AUTO_RESPONDER: 'system_auto_responder',
  SYSTEM_MESSAGE_PREFIX: 'system_',
} as const;

/** Consecutive posts of these types are folded into one row. */
const USER_ACTIVITY_POST_TYPES: readonly string[] = [
  PostTypes.ADD_TO_CHANNEL,
  PostTypes.JOIN_CHANNEL,
  PostTypes.LEAVE_CHANNEL,
  PostTypes.REMOVE_FROM_CHANNEL,
  PostTypes.ADD_TO_TEAM,
  PostTypes.JOIN_TEAM,
  PostTypes.LEAVE_TEAM,
  PostTypes.REMOVE_FROM_TEAM,
];

/** A new post of these types leaves the read state of its channel alone. */
const IGNORE_POST_TYPES: readonly string[] = [
  PostTypes.ADD_REMOVE,
  PostTypes.ADD_TO_CHANNEL,
  PostTypes.CHANNEL_DELETED,
  PostTypes.CHANNEL_UNARCHIVED,
  PostTypes.JOIN_LEAVE,
  PostTypes.JOIN_CHANNEL,
  PostTypes.LEAVE_CHANNEL,
  PostTypes.REMOVE_FROM_CHANNEL,
  PostTypes.JOIN_TEAM,
  PostTypes.LEAVE_TEAM,
  PostTypes.ADD_TO_TEAM,
  PostTypes.REMOVE_FROM_TEAM,
];

/** A post that is still pending after this long counts as failed. */
export const POST_TIME_TO_FAIL = 10 * SECOND;

export const PostPriorityType = {STANDARD: '', IMPORTANT: 'important', URGENT: 'urgent'} as const;
export type PostPriorityType = (typeof PostPriorityType)[keyof typeof PostPriorityType];

export const PostPriorityColors = {URGENT: '#D24B4E', IMPORTANT: '#5D89EA'} as const;

export const Post = {
  /** Posts of one author that lie at most this far apart share a header. */
  POST_COLLAPSE_TIMEOUT: 5 * MINUTE,
  POST_TYPES: PostTypes,
  USER_ACTIVITY_POST_TYPES,
  IGNORE_POST_TYPES,
  POST_TIME_TO_FAIL,
} as const;
