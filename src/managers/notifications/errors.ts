import {defineMessages, type IntlShape} from 'react-intl';

import {Events, type NotificationErrorKind} from '@/constants/events';
import {navigateToRoot} from '@/managers/navigation/navigate';
import {showAlert} from '@/platform/alerts';
import {events} from '@/platform/events';
import {startDetached} from '@/utils/detached';

// After a launch the home screen, which shows the alert, needs a moment to appear.
const HOME_WAIT_MS = 500;

const messages = defineMessages({
  title: {id: 'notification.message_not_found', defaultMessage: 'Message not found'},
  Channel: {
    id: 'notification.not_channel_member',
    defaultMessage: 'This message belongs to a channel where you are not a member.',
  },
  Connection: {
    id: 'notification.no_connection',
    defaultMessage:
      'The server is unreachable and it was not possible to retrieve the specific message information for the notification.',
  },
  Post: {id: 'notification.no_post', defaultMessage: 'The message has not been found.'},
  Team: {
    id: 'notification.not_team_member',
    defaultMessage: 'This message belongs to a team where you are not a member.',
  },
});

export function emitNotificationError(kind: NotificationErrorKind): void {
  setTimeout(() => events.emit(Events.NOTIFICATION_ERROR, kind), HOME_WAIT_MS);
}

/** Tells why a notification could not be opened, and returns to the channel list. */
export function notificationError(intl: IntlShape, kind: NotificationErrorKind): void {
  showAlert(intl.formatMessage(messages.title), intl.formatMessage(messages[kind]));
  startDetached(navigateToRoot(), 'Returning to the channel list');
}
