export const NotificationLevel = {
  ALL: 'all',
  /** On a channel: the user's own level applies. */
  DEFAULT: 'default',
  MENTION: 'mention',
  NONE: 'none',
} as const;

export type NotificationLevel = (typeof NotificationLevel)[keyof typeof NotificationLevel];
