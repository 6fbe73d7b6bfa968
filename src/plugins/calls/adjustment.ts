/*
 * Adds up the space that call bars take in a channel, from the current call, the microphone
 * permission, the join banner and incoming calls.
 */
import {from} from 'rxjs';

import {
  CALL_ERROR_BAR_HEIGHT,
  CALL_NOTIFICATION_BAR_HEIGHT,
  CURRENT_CALL_BAR_HEIGHT,
  JOIN_CALL_BAR_HEIGHT,
} from '@/constants/view';
import {useObserved} from '@/database/hooks';
import {queryAllActiveServers} from '@/database/queries/servers';

import {useShowsJoinBanner} from './channel_state';
import {usePermissionsChecker} from './microphone';
import {useCurrentCall, useIncomingCalls} from './state';

/**
 * Follows each visible bar, and also makes an incoming call's bar taller when there are several
 * servers.
 */
const GAP = 8;

/** The height of the bars about calls that lie over the channel's posts. */
export function useCallsAdjustment(serverUrl: string, channelId: string): number {
  const currentCall = useCurrentCall();
  const hasMicrophone = usePermissionsChecker();
  const showsJoinBanner = useShowsJoinBanner(serverUrl, channelId);
  // A call in this very channel gets no bar of its own here.
  const incoming = useIncomingCalls().incomingCalls.filter((call) => call.channelID !== channelId).length;
  // Counts as one server until the number is known, so bars start at their lower height.
  const servers = useObserved(() => from(queryAllActiveServers()?.fetchCount() ?? [0]), []) ?? 1;
  const bars = [
    currentCall && CURRENT_CALL_BAR_HEIGHT,
    currentCall && !hasMicrophone && !currentCall.micPermissionsErrorDismissed && CALL_ERROR_BAR_HEIGHT,
    currentCall?.callQualityAlert && CALL_ERROR_BAR_HEIGHT,
    showsJoinBanner && JOIN_CALL_BAR_HEIGHT,
    // It names its server below the caller where there are several.
    ...Array.from({length: incoming}, () => CALL_NOTIFICATION_BAR_HEIGHT + (servers > 1 ? GAP : 0)),
  ];
  // Bars that do not show are falsy and add nothing, not even a gap. With several servers, one
  // incoming call adds its bar's height plus 16.
  return bars.reduce<number>((total, height) => total + (height ? height + GAP : 0), 0);
}
