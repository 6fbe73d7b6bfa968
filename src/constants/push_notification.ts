export const NOTIFICATION_TYPE = {CLEAR: 'clear', MESSAGE: 'message', SESSION: 'session'} as const;
export const NOTIFICATION_SUB_TYPE = {CALLS: 'calls'} as const;

/** The category of the notices that can be answered in place, and its action. */
export const CATEGORY = 'message_reply';
