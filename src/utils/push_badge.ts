/** The settings that decide how much counts for the badge. */
export const CHANNEL_PUSH_BADGE_PROPS = ['push', 'push_threads', 'mark_unread'] as const;
export const USER_PUSH_BADGE_PROPS = ['push', 'push_threads'] as const;

type Settings<Name extends string> = Partial<Record<Name, unknown>> | null | undefined;

type BadgeChannel = {isMuted: boolean; isDirect: boolean; channelPush?: string; userPush?: string};

type ChannelCounts = BadgeChannel & {unread?: number; mentions?: number};

type ThreadCounts = BadgeChannel & {
  channelPushThreads?: string;
  userPushThreads?: string;
  unreadReplies?: number;
  unreadMentions?: number;
};

/** Whether a change of settings can change the push badge. A setting that `after` lacks counts as unchanged. */
export function pushBadgePropsChanged<Name extends string>(
  names: readonly Name[],
  before: Settings<NoInfer<Name>>,
  after: Settings<NoInfer<Name>>,
): boolean {
  return names.some((name) => after?.[name] !== undefined && after[name] !== before?.[name]);
}

function effectiveNotifyLevel(channelLevel?: string, userLevel?: string): string {
  return channelLevel && channelLevel !== 'default' ? channelLevel : userLevel || 'mention';
}

export function channelBadgeCount({unread, mentions, ...channel}: ChannelCounts): number {
  const level = effectiveNotifyLevel(channel.channelPush, channel.userPush);
  return isSilent(channel) ? 0 : countAt(level, unread, mentions);
}

export function threadBadgeCount({unreadReplies, unreadMentions, ...channel}: ThreadCounts): number {
  const level = effectiveNotifyLevel(channel.channelPushThreads, channel.userPushThreads);
  return isSilent(channel) ? 0 : countAt(level, unreadReplies, unreadMentions);
}

/** Only muting silences a direct or group conversation. */
function isSilent({isMuted, isDirect, channelPush, userPush}: BadgeChannel): boolean {
  return isMuted || (!isDirect && effectiveNotifyLevel(channelPush, userPush) === 'none');
}

function countAt(level: string, unread = 0, mentions = 0): number {
  return Math.max(0, mentions, level === 'all' ? unread : 0);
}
