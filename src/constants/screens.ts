/** Each name is also the last segment of the screen's route; those in parentheses are route groups. */
export const Screens = {
  ABOUT: 'about',
  ACCOUNT: 'account',
  AGENTS_REWRITE_OPTIONS: 'agents_rewrite_options',
  AGENTS_SELECTOR: 'agents_selector',
  AGENT_CHAT: 'agent_chat',
  AGENT_THREADS_LIST: 'agent_threads_list',
  APPS_FORM: 'apps_form',
  BOTTOM_SHEET: '(bottom_sheet)',
  BROWSE_CHANNELS: '(browse_channels)',
  CALL: 'call',
  CALL_HOST_CONTROLS: 'call_host_controls',
  CALL_PARTICIPANTS: 'call_participants',
  CHANNEL: 'channel',
  CHANNEL_ADD_MEMBERS: 'channel_add_members',
  CHANNEL_BOOKMARK: 'channel_bookmark',
  CHANNEL_CONFIGURATION: 'channel_configuration',
  CHANNEL_FILES: 'channel_files',
  CHANNEL_INFO: '(channel_info)',
  CHANNEL_LIST: 'channel_list',
  CHANNEL_NOTIFICATION_PREFERENCES: 'channel_notification_preferences',
  CHANNEL_SETTINGS: 'channel_settings',
  CHANNEL_SHARE: 'channel_share',
  CODE: 'code',
  COMPONENT_LIBRARY: 'component_library',
  CONVERT_GM_TO_CHANNEL: 'convert_gm_to_channel',
  CREATE_DIRECT_MESSAGE: 'create_direct_message',
  CREATE_OR_EDIT_CHANNEL: 'create_or_edit_channel',
  CUSTOM_STATUS: '(custom_status)',
  CUSTOM_STATUS_CLEAR_AFTER: 'custom_status_clear_after',
  DATA_ERASED: 'data_erased',
  DIALOG_ROUTER: 'dialog_router',
  DRAFT_SCHEDULED_POST_OPTIONS: 'draft_scheduled_post_options',
  EDIT_POST: 'edit_post',
  EDIT_PROFILE: 'edit_profile',
  EDIT_SERVER: 'edit_server',
  EMOJI_PICKER: 'emoji_picker',
  FIND_CHANNELS: 'find_channels',
  FORGOT_PASSWORD: 'forgot_password',
  GALLERY: 'gallery',
  GENERIC_BOTTOM_SHEET: 'generic_bottom_sheet',
  GLOBAL_DRAFTS: 'global_drafts',
  GLOBAL_THREADS: 'global_threads',
  HOME: '(home)',
  INTEGRATION_SELECTOR: 'integration_selector',
  INVITE: 'invite',
  JOIN_TEAM: 'join_team',
  LATEX: 'latex',
  LOGIN: 'login',
  MANAGE_CHANNEL_MEMBERS: 'manage_channel_members',
  MENTIONS: 'mentions',
  MFA: 'mfa',
  ONBOARDING: 'onboarding',
  PARTICIPANT_TACTORAS: 'participant_tactoras',
  PDF_VIEWER: 'pdf_viewer',
  PERMALINK: 'permalink',
  PINNED_MESSAGES: 'pinned_messages',
  POST_OPTIONS: 'post_options',
  POST_PRIORITY_PICKER: 'post_priority_picker',
  QX_BLOCKS_CONTENT: 'qx_blocks_content',
  REACTIONS: 'reactions',
  REPORT_PROBLEM: 'report_problem',
  RESCHEDULE_DRAFT: 'reschedule_draft',
  SAVED_MESSAGES: 'saved_messages',
  SCHEDULED_POST_OPTIONS: 'scheduled_post_options',
  SEARCH: 'search',
  SELECT_TEAM: 'select_team',
  SERVER: 'server',
  SETTINGS: '(settings)',
  SETTINGS_ADVANCED: 'settings_advanced',
  SETTINGS_DISPLAY: 'settings_display',
  SETTINGS_DISPLAY_CLOCK: 'settings_display_clock',
  SETTINGS_DISPLAY_CRT: 'settings_display_crt',
  SETTINGS_DISPLAY_THEME: 'settings_display_theme',
  SETTINGS_DISPLAY_TIMEZONE: 'settings_display_timezone',
  SETTINGS_DISPLAY_TIMEZONE_SELECT: 'settings_display_timezone_select',
  SETTINGS_NOTIFICATION: 'settings_notification',
  SETTINGS_NOTIFICATION_AUTO_RESPONDER: 'settings_notification_auto_responder',
  SETTINGS_NOTIFICATION_CALL: 'settings_notification_call',
  SETTINGS_NOTIFICATION_EMAIL: 'settings_notification_email',
  SETTINGS_NOTIFICATION_MENTION: 'settings_notification_mention',
  SETTINGS_NOTIFICATION_PUSH: 'settings_notification_push',
  SHOW_TRANSLATION: 'show_translation',
  SSO: 'sso',
  TABLE: 'table',
  TACTORAS_CREATE_QUICK_CHECKLIST: 'tactoras_create_quick_checklist',
  TACTORAS_RUNS: 'tactora_runs',
  TACTORAS_SELECT_DATE: 'tactoras_select_date',
  TACTORAS_SELECT_TACTORA: 'tactoras_select_tactora',
  TACTORAS_START_A_RUN: 'tactoras_start_a_run',
  TACTORA_ADD_CHECKLIST_ITEM: 'tactora_add_checklist_item',
  TACTORA_EDIT_CHECKLIST_ITEM: 'tactora_edit_checklist_item',
  TACTORA_EDIT_COMMAND: 'tactora_edit_command',
  TACTORA_POST_UPDATE: 'tactora_post_update',
  TACTORA_RENAME_CHECKLIST: 'tactora_rename_checklist',
  TACTORA_RENAME_RUN: 'tactora_rename_run',
  TACTORA_RUN: 'tactora_run',
  TACTORA_SELECT_USER: 'tactora_select_user',
  TEAM_SELECTOR_LIST: 'team_selector_list',
  TERMS_OF_SERVICE: 'terms_of_service',
  THREAD: 'thread',
  THREAD_OPTIONS: 'thread_options',
  USER_PROFILE: 'user_profile',
} as const;

export type ScreenName = (typeof Screens)[keyof typeof Screens];

/** The screens that a tablet shows beside the channel list, and a phone above it. */
export type PaneScreen = (typeof Screens)['CHANNEL' | 'GLOBAL_DRAFTS' | 'GLOBAL_THREADS' | 'PARTICIPANT_TACTORAS'];

/** The pane screens that show something of a whole team. Like its channels, they may stand in its history. */
export type TeamScreen = Exclude<PaneScreen, typeof Screens.CHANNEL>;

const TEAM_SCREENS: ReadonlySet<string | undefined> = new Set<TeamScreen>([
  Screens.GLOBAL_DRAFTS,
  Screens.GLOBAL_THREADS,
  Screens.PARTICIPANT_TACTORAS,
]);

export function isTeamScreen(id: string | undefined): id is TeamScreen {
  return TEAM_SCREENS.has(id);
}

/** The screens that cover the home at a desk too, because they need the width or replace the home. */
export const WIDE_CARDS: ReadonlySet<string> = new Set([
  Screens.CALL,
  Screens.CODE,
  Screens.DATA_ERASED,
  Screens.HOME,
  Screens.LATEX,
  Screens.PERMALINK,
  Screens.QX_BLOCKS_CONTENT,
  Screens.SELECT_TEAM,
  Screens.TABLE,
]);

/** The screens beside the home that close at a press on the home. Others may hold typed text that would be lost. */
export const CLOSED_FROM_HOME: ReadonlySet<string | undefined> = new Set([
  Screens.AGENT_CHAT,
  Screens.AGENT_THREADS_LIST,
  Screens.CHANNEL_INFO,
  Screens.CUSTOM_STATUS_CLEAR_AFTER,
  Screens.SHOW_TRANSLATION,
  Screens.TACTORAS_RUNS,
  Screens.TACTORA_RUN,
  Screens.THREAD,
]);

export const MODAL_SCREENS: ReadonlySet<string> = new Set([
  Screens.BROWSE_CHANNELS,
  Screens.CHANNEL_ADD_MEMBERS,
  Screens.CHANNEL_BOOKMARK,
  Screens.CHANNEL_INFO,
  Screens.CREATE_DIRECT_MESSAGE,
  Screens.CREATE_OR_EDIT_CHANNEL,
  Screens.CUSTOM_STATUS,
  Screens.DIALOG_ROUTER,
  Screens.EDIT_POST,
  Screens.EDIT_PROFILE,
  Screens.EDIT_SERVER,
  Screens.FIND_CHANNELS,
  Screens.INTEGRATION_SELECTOR,
  Screens.INVITE,
  Screens.JOIN_TEAM,
  Screens.MANAGE_CHANNEL_MEMBERS,
  Screens.PDF_VIEWER,
  Screens.RESCHEDULE_DRAFT,
  Screens.SETTINGS,
]);

export const SCREENS_AS_BOTTOM_SHEET: ReadonlySet<string> = new Set([
  Screens.AGENTS_REWRITE_OPTIONS,
  Screens.AGENTS_SELECTOR,
  Screens.BOTTOM_SHEET,
  Screens.CALL_HOST_CONTROLS,
  Screens.CALL_PARTICIPANTS,
  Screens.DRAFT_SCHEDULED_POST_OPTIONS,
  Screens.EMOJI_PICKER,
  Screens.GALLERY,
  Screens.GENERIC_BOTTOM_SHEET,
  Screens.POST_OPTIONS,
  Screens.POST_PRIORITY_PICKER,
  Screens.REACTIONS,
  Screens.SCHEDULED_POST_OPTIONS,
  Screens.TERMS_OF_SERVICE,
  Screens.THREAD_OPTIONS,
  Screens.USER_PROFILE,
]);

export const UNAUTHENTICATED_SCREENS: ReadonlySet<string> = new Set([
  Screens.FORGOT_PASSWORD,
  Screens.LOGIN,
  Screens.MFA,
  Screens.ONBOARDING,
  Screens.SERVER,
  Screens.SSO,
]);

const homeTabs = [
  Screens.ACCOUNT,
  Screens.CHANNEL_LIST,
  Screens.MENTIONS,
  Screens.SAVED_MESSAGES,
  Screens.SEARCH,
] as const;

export type HomeTab = (typeof homeTabs)[number];

export const HOME_TAB_SCREENS: ReadonlySet<string> = new Set(homeTabs);
