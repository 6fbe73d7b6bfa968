import {defineMessages, type MessageDescriptor, useIntl} from 'react-intl';
import {StyleSheet, Text, View} from 'react-native';
import {of} from 'rxjs';

import {outageMessages} from '@/components/use_outage';
import {VimbraIcon} from '@/components/vimbra_icon';
import {PUSH_PROXY_STATUS_NOT_AVAILABLE, PUSH_PROXY_STATUS_VERIFIED} from '@/constants/push_proxy';
import {useObserved} from '@/database/hooks';
import {findServerDatabase} from '@/database/manager/open_databases';
import type {ServersModel} from '@/database/models/app/servers';
import {observePushVerificationStatus} from '@/database/queries/system';
import {observeOutage} from '@/managers/websocket/outage';
import {notifications} from '@/platform/notifications';
import {useTheme} from '@/theme/provider';
import {typography} from '@/theme/typography';

const messages = defineMessages({
  pushNotAvailable: {
    id: 'server_list.push_proxy_error',
    defaultMessage:
      'Notifications cannot be received from this server because of its configuration. Contact your system admin.',
  },
  pushUnknown: {
    id: 'server_list.push_proxy_unknown',
    defaultMessage:
      'Notifications could not be received from this server because of its configuration. Log out and Log in again to retry.',
  },
  unreadable: {id: 'server.unreadable.title', defaultMessage: 'This server cannot be opened'},
});

/** The reason why a server's notifications do not reach this device, if there is a problem. */
export function usePushWarning({url, lastActiveAt, persistenceFlag}: ServersModel): MessageDescriptor | undefined {
  const database = findServerDatabase(url);
  const status = useObserved(() => (database ? observePushVerificationStatus(database) : of(undefined)), [database]);
  const isDue = notifications.receivesPush && lastActiveAt > 0 && persistenceFlag !== 'wiped';
  if (!isDue || !status || status === PUSH_PROXY_STATUS_VERIFIED) {
    return undefined;
  }
  return status === PUSH_PROXY_STATUS_NOT_AVAILABLE ? messages.pushNotAvailable : messages.pushUnknown;
}

export function PushWarning({message}: {message: MessageDescriptor}) {
  return <Text style={[styles.text, {color: useTheme().errorTextColor}]}>{useIntl().formatMessage(message)}</Text>;
}

export function ConnectionWarning({serverUrl}: {serverUrl: string}) {
  const intl = useIntl();
  const color = useTheme().dndIndicator;
  const outage = useObserved(() => observeOutage(serverUrl), [serverUrl]);
  const message = findServerDatabase(serverUrl) ? outage && outageMessages[outage] : messages.unreadable;
  if (!message) {
    return null;
  }
  return (
    <View style={styles.line}>
      <VimbraIcon name='alert-outline' size={14.4} color={color} />
      <Text style={[styles.text, {color}]}>{intl.formatMessage(message)}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  line: {flexDirection: 'row', alignItems: 'center', gap: 4},
  text: typography('Body', 75),
});
