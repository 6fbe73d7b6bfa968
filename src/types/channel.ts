/** Open, private, direct, group. */
export type ChannelType = 'O' | 'P' | 'D' | 'G';

export type RawChannel = {
  id: string;
  /** Empty for direct and group conversations. */
  team_id: string;
  type: ChannelType;
  name: string;
  display_name: string;
  header: string;
  purpose: string;
  creator_id: string;
  create_at: number;
  update_at: number;
  delete_at: number;
  last_post_at: number;
  last_root_post_at?: number;
  total_msg_count: number;
  total_msg_count_root?: number;
  extra_update_at?: number;
  scheme_id?: string | null;
  group_constrained?: boolean | null;
  shared?: boolean;
  banner_info?: ChannelBannerInfo;
  policy_enforced?: boolean;
  autotranslation?: boolean;
  /** Set on this device: store the channel although the server has not changed it. */
  fake?: boolean;
};

export type ChannelBannerInfo = {enabled?: boolean; text?: string; background_color?: string};

export type RawChannelMembership = {
  channel_id: string;
  user_id: string;
  roles: string;
  last_viewed_at: number;
  last_update_at?: number;
  msg_count: number;
  msg_count_root?: number;
  mention_count: number;
  mention_count_root?: number;
  urgent_mention_count?: number;
  notify_props: ChannelNotifyProps;
  scheme_user?: boolean;
  scheme_admin?: boolean;
  scheme_guest?: boolean;
  autotranslation_disabled?: boolean;
};

type NotificationLevel = 'default' | 'all' | 'mention' | 'none';

export type ChannelNotifyProps = {
  channel_auto_follow_threads?: string;
  desktop?: NotificationLevel;
  email?: string;
  ignore_channel_mentions?: string;
  /** "mention" mutes the channel. */
  mark_unread?: 'all' | 'mention';
  push?: NotificationLevel;
  push_threads?: NotificationLevel;
};

export type ChannelStats = {
  channel_id: string;
  member_count: number;
  guest_count: number;
  pinnedpost_count: number;
  files_count: number;
};

export type ChannelMemberCountByGroup = {
  group_id: string;
  channel_member_count: number;
  channel_member_timezones_count: number;
};

/** A connected workspace, with which channels can be shared. */
export type RemoteCluster = {
  remote_id: string;
  name: string;
  display_name: string;
  /** Empty, or starting with "pending_", until the connection is confirmed. */
  site_url: string;
  last_ping_at?: number;
};
