import {defineMessages, useIntl} from 'react-intl';

import {useObserved} from '@/database/hooks';
import {useServerUrl} from '@/database/server_context';
import {observeOutage, type Outage} from '@/managers/websocket/outage';

export const outageMessages = defineMessages({
  connecting: {id: 'connection_banner.connecting', defaultMessage: 'Connecting...'},
  not_connected: {id: 'connection_banner.not_connected', defaultMessage: 'Unable to connect to network'},
  not_reachable: {id: 'connection_banner.not_reachable', defaultMessage: 'The server is not reachable'},
});

export function useOutage(): Outage | undefined {
  const serverUrl = useServerUrl();
  return useObserved(() => observeOutage(serverUrl), [serverUrl]);
}

/** The warning for the header of a screen that covers the connection banner of the home screen. */
export function useOutageWarning(): string | undefined {
  const intl = useIntl();
  const outage = useOutage();
  return outage && intl.formatMessage(outageMessages[outage]);
}
