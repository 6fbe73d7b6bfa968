import {defineMessages, type IntlShape} from 'react-intl';

import {SupportedServer} from '@/constants/supported_server';
import {type AlertButton, showAlert} from '@/platform/alerts';
import {getErrorMessage} from '@/utils/errors';

const messages = defineMessages({
  alreadyConnected: {
    id: 'mobile.server_identifier.exists',
    defaultMessage: 'You are already connected to this server.',
  },
  cancel: {id: 'mobile.post.cancel', defaultMessage: 'Cancel'},
  dismiss: {id: 'server_upgrade.dismiss', defaultMessage: 'Dismiss'},
  logout: {id: 'servers.logout', defaultMessage: 'Log out'},
  logoutText: {id: 'server.logout.alert_description', defaultMessage: 'All associated data will be removed'},
  remove: {id: 'servers.remove', defaultMessage: 'Remove'},
  removeText: {
    id: 'server.remove.alert_description',
    defaultMessage: 'This will remove it from your list of servers. All associated data will be removed',
  },
  unreachable: {id: 'server.websocket.unreachable', defaultMessage: 'Server is unreachable.'},
  upgradeTitle: {id: 'mobile.server_upgrade.title', defaultMessage: 'Server upgrade required'},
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

/** Only administrators are told, since nobody else can upgrade the server. */
export function unsupportedServer(
  serverDisplayName: string,
  isSystemAdmin: boolean,
  intl: IntlShape,
  onDismiss?: () => void,
): void {
  if (isSystemAdmin) {
    unsupportedServerAdminAlert(serverDisplayName, intl, onDismiss);
  }
}

export function unsupportedServerAdminAlert(serverDisplayName: string, intl: IntlShape, onDismiss?: () => void): void {
  const text = intl.formatMessage(
    {
      id: 'server_upgrade.alert_description',
      defaultMessage:
        'Your server, {serverDisplayName}, is running an unsupported server version. Users will be exposed to compatibility issues that cause crashes or severe bugs breaking core functionality of the app. Upgrading to server version {supportedServerVersion} or later is required.',
    },
    {serverDisplayName, supportedServerVersion: SupportedServer.FULL_VERSION},
  );
  showAlert(intl.formatMessage(messages.upgradeTitle), text, [
    {text: intl.formatMessage(messages.dismiss), style: 'default', onPress: onDismiss},
  ]);
}

function cancelOr(text: string, onPress: () => void, intl: IntlShape): AlertButton[] {
  return [
    {text: intl.formatMessage(messages.cancel), style: 'cancel'},
    {text, style: 'destructive', onPress},
  ];
}
