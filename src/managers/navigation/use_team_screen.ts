import {useEffect} from 'react';

import {removeLastViewedChannelIdAndServer, storeLastViewedChannelIdAndServer} from '@/actions/local/global';
import {Events} from '@/constants/events';
import type {ScreenName} from '@/constants/screens';
import {events} from '@/platform/events';
import {startDetached} from '@/utils/detached';

import {usePaneScreen} from './use_pane_screen';

/** For a screen that takes a channel's place. The channel list highlights it, and the next start reopens it. */
export function useTeamScreen(screen: ScreenName, isTabletView = false): void {
  usePaneScreen(screen, isTabletView);
  useEffect(() => {
    events.emit(Events.ACTIVE_SCREEN, screen);
    startDetached(storeLastViewedChannelIdAndServer(screen), 'Noting the open screen');
    return () => startDetached(removeLastViewedChannelIdAndServer(), 'Noting the closed screen');
  }, [screen]);
}
