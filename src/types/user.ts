export type RawUser = {
  id: string;
  username: string;
  first_name: string;
  last_name: string;
  nickname: string;
  email: string;
  position?: string;
  /** Role names, separated by spaces. */
  roles: string;
  locale: string;
  auth_service: string;
  create_at: number;
  update_at: number;
  delete_at: number;
  last_picture_update?: number;
  notify_props?: UserNotifyProps;
  props?: UserProps;
  timezone?: UserTimezone;
  is_bot?: boolean;
  bot_description?: string;
  bot_last_icon_update?: number;
  remote_id?: string;
  terms_of_service_id?: string;
  terms_of_service_create_at?: number;
  status?: string;
};

export type UserProps = Record<string, unknown>;

/** All values are texts, the flags "true" or "false". */
export type UserNotifyProps = {
  auto_responder_active?: string;
  auto_responder_message?: string;
  calls_desktop_sound?: string;
  calls_mobile_notification_sound?: string;
  calls_mobile_sound?: string;
  calls_notification_sound?: string;
  channel?: string;
  comments?: string;
  desktop?: string;
  desktop_sound?: string;
  email?: string;
  email_threads?: string;
  first_name?: string;
  highlight_keys?: string;
  mark_unread?: string;
  mention_keys?: string;
  push?: string;
  push_status?: string;
  push_threads?: string;
};

/** The server keeps the flag as the text "true" or "false"; the settings hold it as a boolean. */
export type UserTimezone = {useAutomaticTimezone: boolean | string; automaticTimezone: string; manualTimezone: string};

export type RawUserStatus = {
  user_id: string;
  status: string;
  manual?: boolean;
  last_activity_at?: number;
  dnd_end_time?: number;
};

export type UserCustomStatus = {emoji?: string; text?: string; duration?: string; expires_at?: string};

export type UserAutocomplete = {users: RawUser[]; out_of_channel?: RawUser[]; agents?: RawUser[]};
