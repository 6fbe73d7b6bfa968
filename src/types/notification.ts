/** The one form in which a push or local notification travels through the app. */
export type NotificationWithData = {
  identifier: string;
  title?: string;
  body?: string;
  payload: NotificationPayload;
  /** When it was sent, by the push service's clock. */
  sentAt?: number;
  /** The user has tapped it. */
  userInteraction: boolean;
  /** It came while the app was in front. */
  foreground: boolean;
};

export type NotificationPayload = {
  ack_id?: string;
  channel_id?: string;
  channel_name?: string;
  from_webhook?: string;
  identifier?: string;
  message?: string;
  override_icon_url?: string;
  override_username?: string;
  post_id?: string;
  root_id?: string;
  sender_id?: string;
  sender_name?: string;
  server_id?: string;
  server_url?: string;
  sub_type?: string;
  /** Absent for direct and group messages. */
  team_id?: string;
  type?: string;
  use_user_icon?: string;
  version?: string;
};
