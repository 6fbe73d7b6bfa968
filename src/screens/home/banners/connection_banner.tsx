import {defineMessages, useIntl} from 'react-intl';

import {RequestMetricsManager} from '@/client/request_metrics';
import {outageMessages, useOutage} from '@/components/use_outage';
import {useObserved} from '@/database/hooks';
import {useServerUrl} from '@/database/server_context';
import {useAppState} from '@/platform/app_state';
import {useTheme} from '@/theme/provider';

import {BarLine, CollapsingBar} from './collapsing_bar';
import {useConnectionBanner} from './use_connection_banner';

const messages = defineMessages({
  connected: {id: 'connection_banner.connected', defaultMessage: 'Connection restored'},
  slow: {id: 'connection_banner.slow', defaultMessage: 'Limited network connection'},
});

const notices = {...outageMessages, ...messages};

export function ConnectionBanner() {
  const intl = useIntl();
  const theme = useTheme();
  const serverUrl = useServerUrl();
  const speed = useObserved(() => RequestMetricsManager.observePerformanceState(serverUrl), [serverUrl]);
  const {visible, notice} = useConnectionBanner({
    outage: useOutage(),
    isSlow: speed === 'slow',
    isInForeground: useAppState() === 'active',
  });
  const isRestored = notice === 'connected';
  return (
    <CollapsingBar visible={visible} color={isRestored ? theme.onlineIndicator : theme.sidebarText} aria-live='polite'>
      <BarLine
        icon={isRestored ? 'check' : 'information-outline'}
        color={isRestored ? theme.centerChannelBg : theme.sidebarBg}
      >
        {intl.formatMessage(notices[notice])}
      </BarLine>
    </CollapsingBar>
  );
}
