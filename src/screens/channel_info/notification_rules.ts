import {defineMessages, type MessageDescriptor} from 'react-intl';

import {IGNORE_CHANNEL_MENTIONS_DEFAULT, IGNORE_CHANNEL_MENTIONS_OFF} from '@/constants/channel';
import {NotificationLevel} from '@/constants/notification_level';
import type {ChannelNotifyProps} from '@/types/channel';

const levels: Record<string, MessageDescriptor> = defineMessages({
  all: {id: 'channel_info.notification.all', defaultMessage: 'All'},
  default: {id: 'channel_info.notification.default', defaultMessage: 'Default'},
  mention: {id: 'channel_info.notification.mention', defaultMessage: 'Mentions'},
  none: {id: 'channel_info.notification.none', defaultMessage: 'Never'},
});

export function isChannelMentionsIgnored(inChannel?: ChannelNotifyProps | null, account?: {channel?: string}): boolean {
  const chosen = inChannel?.ignore_channel_mentions || IGNORE_CHANNEL_MENTIONS_DEFAULT;
  return chosen === IGNORE_CHANNEL_MENTIONS_DEFAULT
    ? account?.channel === 'false'
    : chosen !== IGNORE_CHANNEL_MENTIONS_OFF;
}

/** Names the level that applies. In direct and group messages, newer servers treat every message as a mention. */
export function describePushLevel(inChannel: string | undefined, ofAccount = '', isEverythingMention = false) {
  const inherited = ofAccount === NotificationLevel.MENTION && isEverythingMention ? NotificationLevel.ALL : ofAccount;
  return levels[inChannel && inChannel !== NotificationLevel.DEFAULT ? inChannel : inherited] ?? levels.default;
}
