import {defineMessages, type IntlShape} from 'react-intl';

import {type AlertButton, showAlert} from '@/platform/alerts';
import {getErrorMessage} from '@/utils/errors';

const messages = defineMessages({
  alreadyConnected: {
    id: 'mobile.server_identifier.exists',
    defaultMessage: 'You are already connected to this server.',
  },
  cancel: {id: 'mobile.post.cancel', defaultMessage: 'Cancel'},
  logout: {id: 'servers.logout', defaultMessage: 'Log out'},
  logoutText: {id: 'server.logout.alert_description', defaultMessage: 'All associated data will be removed'},
  remove: {id: 'servers.remove', defaultMessage: 'Remove'},
  removeText: {
    id: 'server.remove.alert_description',
    defaultMessage: 'This will remove it from your list of servers. All associated data will be removed',
  },
  unreachable: {id: 'server.websocket.unreachable', defaultMessage: 'Server is unreachable.'},
});

export function alertServerLogout(displayName: string, onConfirm: () => void, intl: IntlShape): void {
  const title = intl.formatMessage(
    {id: 'server.logout.alert_title', defaultMessage: 'Are you sure you want to log out of {displayName}?'},
    {displayName},
  );
  const buttons = cancelOr(intl.formatMessage(messages.logout), onConfirm, intl);
  showAlert(title, intl.formatMessage(messages.logoutText), buttons);
}

export function alertServerRemove(displayName: string, onConfirm: () => void, intl: IntlShape): void {
  const title = intl.formatMessage(
    {id: 'server.remove.alert_title', defaultMessage: 'Are you sure you want to remove {displayName}?'},
    {displayName},
  );
  const buttons = cancelOr(intl.formatMessage(messages.remove), onConfirm, intl);
  showAlert(title, intl.formatMessage(messages.removeText), buttons);
}

export function alertServerError(intl: IntlShape, error: unknown): void {
  showAlert(intl.formatMessage(messages.unreachable), getErrorMessage(error, intl));
}

export function alertServerAlreadyConnected(intl: IntlShape): void {
  showAlert('', intl.formatMessage(messages.alreadyConnected));
}

function cancelOr(text: string, onPress: () => void, intl: IntlShape): AlertButton[] {
  return [
    {text: intl.formatMessage(messages.cancel), style: 'cancel'},
    {text, style: 'destructive', onPress},
  ];
}
