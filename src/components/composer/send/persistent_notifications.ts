import type {IntlShape} from 'react-intl';

import {getUsersCountFromMentions} from '@/actions/local/post';
import {fetchUserOrGroupsByMentionNames} from '@/actions/remote/mention';
import {General} from '@/constants/general';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getUserById} from '@/database/queries/user';
import {askYesOrNo} from '@/managers/alerts';
import {showAlert} from '@/platform/alerts';
import {hasSpecialMentions} from '@/utils/raw_posts';
import {getUserIdFromChannelName} from '@/utils/user';

import type {SendSettings} from './settings';

const messages = {
  title: {id: 'persistent_notifications.confirm.title', defaultMessage: 'Send persistent notifications'},
  question: {
    id: 'persistent_notifications.confirm.description',
    defaultMessage:
      'Mentioned recipients will be notified every {interval, plural, one {minute} other {{interval} minutes}} until they’ve acknowledged or replied to the message.',
  },
  directQuestion: {
    id: 'persistent_notifications.dm_channel.description',
    defaultMessage:
      '{username} will be notified every {interval, plural, one {minute} other {{interval} minutes}} until they’ve acknowledged or replied to the message.',
  },
  cancel: {id: 'persistent_notifications.confirm.cancel', defaultMessage: 'Cancel'},
  send: {id: 'persistent_notifications.confirm.send', defaultMessage: 'Send'},
  specialMentions: {
    id: 'persistent_notifications.error.special_mentions',
    defaultMessage: 'Cannot use @channel, @all or @here to mention recipients of persistent notifications.',
  },
  nobodyTitle: {
    id: 'persistent_notifications.error.no_mentions.title',
    defaultMessage: 'Recipients must be @mentioned',
  },
  nobody: {
    id: 'persistent_notifications.error.no_mentions.description',
    defaultMessage:
      'There are no recipients mentioned in your message. You’ll need add mentions to be able to send persistent notifications.',
  },
  tooManyTitle: {id: 'persistent_notifications.error.max_recipients.title', defaultMessage: 'Too many recipients'},
  tooMany: {
    id: 'persistent_notifications.error.max_recipients.description',
    defaultMessage:
      'You can send persistent notifications to a maximum of {max} recipients. There are {count} recipients mentioned in your message. You’ll need to change who you’ve mentioned before you can send.',
  },
  okay: {id: 'persistent_notifications.error.okay', defaultMessage: 'Okay'},
};

/** Asks before people are notified again and again, or tells why they cannot be. True lets the message go. */
export async function persistentNotificationsConfirmation(
  intl: IntlShape,
  serverUrl: string,
  text: string,
  mentionedNames: readonly string[],
  settings: SendSettings,
): Promise<boolean> {
  const {channel, persistentNotificationInterval: interval, persistentNotificationMaxRecipients: max} = settings;
  const ask = (question: string) =>
    askYesOrNo(intl, {title: messages.title, question, no: messages.cancel, yes: messages.send});

  function refuse(title: string, reason: string) {
    showAlert(title, reason, [{text: intl.formatMessage(messages.okay), style: 'cancel'}]);
    return false;
  }

  if (channel?.type === General.DM_CHANNEL) {
    const {database} = getServerDatabaseAndOperator(serverUrl);
    const partner = await getUserById(database, getUserIdFromChannelName(settings.currentUserId, channel.name));
    return ask(
      intl.formatMessage(messages.directQuestion, {username: partner?.username ?? channel.displayName, interval}),
    );
  }
  if (hasSpecialMentions(text)) {
    return refuse('', intl.formatMessage(messages.specialMentions));
  }
  const fetched = await fetchUserOrGroupsByMentionNames(serverUrl, mentionedNames);
  const count = await getUsersCountFromMentions(serverUrl, mentionedNames);
  // Only the server's answer rules people out: a member who was mentioned may be unknown to this device.
  if (count === 0 && !('error' in fetched) && fetched.users) {
    return refuse(intl.formatMessage(messages.nobodyTitle), intl.formatMessage(messages.nobody));
  }
  if (count > max) {
    return refuse(intl.formatMessage(messages.tooManyTitle), intl.formatMessage(messages.tooMany, {max, count}));
  }
  return ask(intl.formatMessage(messages.question, {interval}));
}
