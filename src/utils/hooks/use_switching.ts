import {useState} from 'react';

import {Events} from '@/constants/events';

import {useAppEvent} from './use_app_event';
import {useLatestTimer} from './use_latest_timer';

export function useChannelSwitch(): boolean {
  return useIsSwitching(Events.CHANNEL_SWITCH);
}

export function useTeamSwitch(): boolean {
  return useIsSwitching(Events.TEAM_SWITCH);
}

/** Turns false only in the next turn, so that nothing flashes between two switches in a row. */
function useIsSwitching(event: typeof Events.CHANNEL_SWITCH | typeof Events.TEAM_SWITCH) {
  const [isSwitching, setIsSwitching] = useState(false);
  const timer = useLatestTimer();
  useAppEvent(event, (hasBegun) => {
    if (hasBegun) {
      timer.cancel();
      setIsSwitching(true);
    } else {
      timer.start(0, () => setIsSwitching(false));
    }
  });
  return isSwitching;
}
