export type GlobalRetentionPolicy = {message_deletion_enabled?: boolean; message_retention_cutoff?: number};

/** Durations are in days. */
export type TeamRetentionPolicy = {team_id: string; post_duration: number};

export type ChannelRetentionPolicy = {channel_id: string; post_duration: number};

export type GranularRetentionPolicies = {team: TeamRetentionPolicy[]; channel: ChannelRetentionPolicy[]};
