import type {ReactNode} from 'react';
import {defineMessages, useIntl} from 'react-intl';

import {RequestMetricsManager} from '@/client/request_metrics';
import {HeaderNotice} from '@/components/header/notice';
import {outageMessages, useOutage} from '@/components/use_outage';
import {useObserved} from '@/database/hooks';
import {useServerUrl} from '@/database/server_context';
import {useAnnouncement} from '@/platform/announcer';
import {useAppState} from '@/platform/app_state';

import {useConnectionBanner} from './use_connection_banner';

const messages = defineMessages({
  connected: {id: 'connection_banner.connected', defaultMessage: 'Connection restored'},
  slow: {id: 'connection_banner.slow', defaultMessage: 'Limited network connection'},
});

const notices = {...outageMessages, ...messages};

/**
 * Replaces its children while there is a notice about the connection. It also speaks for the headers of the screens
 * that cover it, where the same notice can stand several times.
 */
export function ConnectionBanner({children}: {children: ReactNode}) {
  const intl = useIntl();
  const serverUrl = useServerUrl();
  const speed = useObserved(() => RequestMetricsManager.observePerformanceState(serverUrl), [serverUrl]);
  const {visible, notice} = useConnectionBanner({
    outage: useOutage(),
    isSlow: speed === 'slow',
    isInForeground: useAppState() === 'active',
  });
  const text = intl.formatMessage(notices[notice]);
  useAnnouncement(visible && text);
  if (!visible) {
    return children;
  }
  return <HeaderNotice text={text} isGoodNews={notice === 'connected'} testID='connection_banner' />;
}
