/** For servers whose configuration has no `MaxPostSize`. */
export const MAX_MESSAGE_LENGTH_FALLBACK = 4000;
/** For servers whose configuration has no `MaxFileSize`. */
export const DEFAULT_SERVER_MAX_FILE_SIZE = 50 * 1024 * 1024;
/** A channel-wide mention asks for confirmation only in channels with more members than this. */
export const NOTIFY_ALL_MEMBERS = 5;

export const TYPING_HEIGHT = 16;

/** The priority of a message for which the user has chosen none. */
export const INITIAL_PRIORITY = {priority: '', requested_ack: false, persistent_notifications: false} as const;

export const DRAFT_TYPE_DRAFT = 'draft';
export const DRAFT_TYPE_SCHEDULED = 'scheduled';
export type DraftType = typeof DRAFT_TYPE_DRAFT | typeof DRAFT_TYPE_SCHEDULED;

export const DRAFT_SCREEN_TAB_DRAFTS = 'drafts';
export const DRAFT_SCREEN_TAB_SCHEDULED_POSTS = 'scheduled_posts';
export type DraftScreenTab = typeof DRAFT_SCREEN_TAB_DRAFTS | typeof DRAFT_SCREEN_TAB_SCHEDULED_POSTS;

/** The one error code of a scheduled post that the app sets itself: it was sent by hand, and is still scheduled. */
export const SENT_BUT_NOT_DELETED = 'post_send_success_delete_failed';
