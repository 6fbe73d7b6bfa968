import type {ReactNode} from 'react';
import {useIntl} from 'react-intl';
import {Text} from 'react-native';

import {FormattedText} from '@/components/formatted_text';
import {General} from '@/constants/general';
import {NotificationLevel} from '@/constants/notification_level';
import {useObservedAll} from '@/database/hooks';
import {observeChannelSettings} from '@/database/queries/channel';
import {observeHasGMasDMFeature} from '@/database/queries/features';
import {observeCurrentUser} from '@/database/queries/user';
import {useServer} from '@/database/server_context';
import {typography} from '@/theme/typography';

const NOTIFIED = {
  all: {
    id: 'intro.group_message.all',
    defaultMessage: "You'll be notified <b>for all activity</b> in this group message.",
  },
  mention: {
    id: 'intro.group_message.mention',
    defaultMessage: 'You have selected to be notified <b>only when mentioned</b> in this group message.',
  },
  muted: {
    id: 'intro.group_message.muted',
    defaultMessage: 'This group message is currently <b>muted</b>, so you will not be notified.',
  },
  none: {
    id: 'intro.group_message.none',
    defaultMessage: 'You have selected to <b>never</b> be notified in this group message.',
  },
};

const bold = (words: ReactNode) => (
  <Text key='bold' style={typography('Body', 200, 'SemiBold')}>
    {words}
  </Text>
);

/** Says that the conversation starts here and, where the server treats groups like direct messages, what notifies. */
export function GroupSentence({channelId}: {channelId: string}) {
  const intl = useIntl();
  const {database} = useServer();
  const stored = useObservedAll(
    () => ({
      hasGMasDMFeature: observeHasGMasDMFeature(database),
      user: observeCurrentUser(database),
      settings: observeChannelSettings(database, channelId),
    }),
    [database, channelId],
  );
  if (!stored) {
    return null;
  }
  if (!stored.hasGMasDMFeature) {
    return (
      <FormattedText
        id='intro.group_message.after_gm_as_dm'
        defaultMessage='This is the start of your conversation with this group. Messages and files shared here are not shown to anyone else outside of the group.'
      />
    );
  }
  const level = getGroupNotificationLevel(stored.user?.notifyProps, stored.settings?.notifyProps);
  return (
    <Text>
      {intl.formatMessage({
        id: 'intro.group_message.common',
        defaultMessage: 'This is the start of your conversation with this group.',
      })}{' '}
      {intl.formatMessage(NOTIFIED[level], {b: bold})}
    </Text>
  );
}

type NotifyProps = {push?: string; mark_unread?: string} | null;

export function getGroupNotificationLevel(ofUser?: NotifyProps, ofChannel?: NotifyProps): keyof typeof NOTIFIED {
  if (ofChannel?.mark_unread === General.MENTION) {
    return 'muted';
  }
  const push = ofChannel?.push;
  if (push === NotificationLevel.ALL || push === NotificationLevel.MENTION || push === NotificationLevel.NONE) {
    return push;
  }
  // Every message in a group counts as a mention.
  return ofUser?.push === NotificationLevel.NONE ? 'none' : 'all';
}
