import {defineMessages, useIntl} from 'react-intl';

import {useObserved} from '@/database/hooks';
import {useServerUrl} from '@/database/server_context';
import {observeOutage, type Outage} from '@/managers/websocket/outage';

export const outageMessages = defineMessages({
  connecting: {id: 'connection_banner.connecting', defaultMessage: 'Connecting...'},
  late: {id: 'connection_banner.late', defaultMessage: 'New messages arrive late'},
  not_connected: {id: 'connection_banner.not_connected', defaultMessage: 'Unable to connect to network'},
  not_reachable: {id: 'connection_banner.not_reachable', defaultMessage: 'The server is not reachable'},
});

export function useOutage(): Outage | undefined {
  const serverUrl = useServerUrl();
  return useObserved(() => observeOutage(serverUrl), [serverUrl]);
}

/** Whether requests succeed, even where no events arrive. */
export function useIsReachable(): boolean {
  const outage = useOutage();
  return !outage || outage === 'late';
}

/** The warning for the header of a screen that covers the connection banner of the home screen. */
export function useOutageWarning(): string | undefined {
  const intl = useIntl();
  const outage = useOutage();
  return outage && intl.formatMessage(outageMessages[outage]);
}
