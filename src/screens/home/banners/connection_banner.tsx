import {defineMessages, useIntl} from 'react-intl';

import {RequestMetricsManager} from '@/client/request_metrics';
import {useObserved} from '@/database/hooks';
import {useServerUrl} from '@/database/server_context';
import {WebsocketManager} from '@/managers/websocket/manager';
import {useAppState} from '@/platform/app_state';
import {useNetworkState} from '@/platform/network';
import {useTheme} from '@/theme/provider';

import {BarLine, CollapsingBar} from './collapsing_bar';
import {useConnectionBanner} from './use_connection_banner';

const messages = defineMessages({
  connected: {id: 'connection_banner.connected', defaultMessage: 'Connection restored'},
  connecting: {id: 'connection_banner.connecting', defaultMessage: 'Connecting...'},
  not_connected: {id: 'connection_banner.not_connected', defaultMessage: 'Unable to connect to network'},
  not_reachable: {id: 'connection_banner.not_reachable', defaultMessage: 'The server is not reachable'},
  slow: {id: 'connection_banner.slow', defaultMessage: 'Limited network connection'},
});

export function ConnectionBanner() {
  const intl = useIntl();
  const theme = useTheme();
  const serverUrl = useServerUrl();
  const socket = useObserved(() => WebsocketManager.observeWebsocketState(serverUrl), [serverUrl]);
  const speed = useObserved(() => RequestMetricsManager.observePerformanceState(serverUrl), [serverUrl]);
  const {visible, notice} = useConnectionBanner({
    websocketState: socket ?? 'not_connected',
    networkPerformanceState: speed ?? 'normal',
    isUnreachable: useNetworkState().isInternetReachable === false,
    isInForeground: useAppState() === 'active',
  });
  const isRestored = notice === 'connected';
  return (
    <CollapsingBar visible={visible} color={isRestored ? theme.onlineIndicator : theme.sidebarText} aria-live='polite'>
      <BarLine
        icon={isRestored ? 'check' : 'information-outline'}
        color={isRestored ? theme.centerChannelBg : theme.sidebarBg}
      >
        {intl.formatMessage(messages[notice])}
      </BarLine>
    </CollapsingBar>
  );
}
