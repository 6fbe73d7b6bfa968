export const NOTIFICATION_TYPE = {CLEAR: 'clear', MESSAGE: 'message', SESSION: 'session'} as const;
export const NOTIFICATION_SUB_TYPE = {CALLS: 'calls'} as const;
