import {defineMessages, type IntlShape} from 'react-intl';

import {storePushDisabledInServerAcknowledged} from '@/actions/local/global';
import {
  PUSH_PROXY_RESPONSE_NOT_AVAILABLE,
  PUSH_PROXY_RESPONSE_UNKNOWN,
  PUSH_PROXY_STATUS_NOT_AVAILABLE,
  PUSH_PROXY_STATUS_UNKNOWN,
  PUSH_PROXY_STATUS_VERIFIED,
} from '@/constants/push_proxy';
import {getPushDisabledInServerAcknowledged} from '@/database/queries/global';
import {type AlertOptions, showAlert} from '@/platform/alerts';
import {notifications} from '@/platform/notifications';
import {startDetached} from '@/utils/detached';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {urlSafeBase64Encode} from '@/utils/ids';

const messages = defineMessages({
  button: {id: 'alert.push_proxy.button', defaultMessage: 'Okay'},
  errorTitle: {id: 'alert.push_proxy_error.title', defaultMessage: 'Notifications cannot be received from this server'},
  error: {
    id: 'alert.push_proxy_error.description',
    defaultMessage:
      'Due to the configuration of this server, notifications cannot be received in the mobile app. Contact your system admin for more information.',
  },
  unknownTitle: {
    id: 'alert.push_proxy_unknown.title',
    defaultMessage: 'Notifications could not be received from this server',
  },
  unknown: {
    id: 'alert.push_proxy_unknown.description',
    defaultMessage:
      'This server was unable to receive push notifications for an unknown reason. This will be attempted again next time you connect.',
  },
});

/** Notes what a ping has answered about notifications, and tells the user when they will not arrive. */
export async function canReceiveNotifications(
  serverUrl: string,
  answer: string | undefined,
  intl: IntlShape,
): Promise<void> {
  if (!notifications.receivesPush) {
    return;
  }
  switch (answer) {
    case PUSH_PROXY_RESPONSE_NOT_AVAILABLE:
      EphemeralStore.setPushProxyVerificationState(serverUrl, PUSH_PROXY_STATUS_NOT_AVAILABLE);
      if (!(await pushDisabledInServerAck(serverUrl))) {
        alertPushProxyError(intl, serverUrl);
      }
      break;
    case PUSH_PROXY_RESPONSE_UNKNOWN:
      EphemeralStore.setPushProxyVerificationState(serverUrl, PUSH_PROXY_STATUS_UNKNOWN);
      alertPushProxyUnknown(intl, {opens: 'unasked'});
      break;
    default:
      EphemeralStore.setPushProxyVerificationState(serverUrl, PUSH_PROXY_STATUS_VERIFIED);
  }
}

export function pushDisabledInServerAck(serverUrl: string): Promise<boolean> {
  return getPushDisabledInServerAcknowledged(urlSafeBase64Encode(serverUrl));
}

/** With a `serverUrl`, the alert comes unasked, and its button keeps it from showing again for that server. */
export function alertPushProxyError(intl: IntlShape, serverUrl?: string): void {
  function acknowledge() {
    if (serverUrl) {
      startDetached(storePushDisabledInServerAcknowledged(urlSafeBase64Encode(serverUrl)), 'Storing the answer');
    }
  }
  showAlert(
    intl.formatMessage(messages.errorTitle),
    intl.formatMessage(messages.error),
    [{text: intl.formatMessage(messages.button), onPress: acknowledge}],
    {opens: serverUrl ? 'unasked' : undefined},
  );
}

export function alertPushProxyUnknown(intl: IntlShape, options?: AlertOptions): void {
  const button = {text: intl.formatMessage(messages.button)};
  showAlert(intl.formatMessage(messages.unknownTitle), intl.formatMessage(messages.unknown), [button], options);
}
