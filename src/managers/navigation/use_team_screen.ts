import {useEffect} from 'react';

import {Events} from '@/constants/events';
import type {ScreenName} from '@/constants/screens';
import {events} from '@/platform/events';

import {useChannelAtNextStart} from './use_channel_at_next_start';
import {usePaneScreen} from './use_pane_screen';

/** For a screen that takes a channel's place. The channel list highlights it, and the next start reopens it. */
export function useTeamScreen(screen: ScreenName, isTabletView = false): void {
  usePaneScreen(screen, isTabletView);
  useChannelAtNextStart(screen);
  useEffect(() => {
    events.emit(Events.ACTIVE_SCREEN, screen);
  }, [screen]);
}
