/** Posts from before `message_retention_cutoff` are deleted. */
export type GlobalRetentionPolicy = {message_deletion_enabled?: boolean; message_retention_cutoff?: number};

/** `post_duration` counts days. */
export type TeamRetentionPolicy = {team_id: string; post_duration: number};
export type ChannelRetentionPolicy = {channel_id: string; post_duration: number};

/**
 * `policies` can be null, so a reader needs a fallback before joining the pages into one list.
 */
export type RetentionPolicyPage<Policy> = {policies: Policy[] | null; total_count: number};

/**
 * Both lists are required here, while `DataRetentionPolicies` lets each of its parts be missing.
 */
export type GranularRetentionPolicies = {team: TeamRetentionPolicy[]; channel: ChannelRetentionPolicy[]};

export type DataRetentionPolicies = {
  globalPolicy?: GlobalRetentionPolicy;
  teamPolicies?: TeamRetentionPolicy[];
  channelPolicies?: ChannelRetentionPolicy[];
};
