import {of} from 'rxjs';

import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import {findServerDatabase} from '@/database/manager/open_databases';
import {observeCurrentUserRoles} from '@/database/queries/user';
import {navigateToScreen} from '@/managers/navigation/navigate';
import {openUserProfile} from '@/managers/navigation/openers';
import {isSystemAdmin} from '@/utils/user';

import {type CallSession, useCallsConfig, useCurrentCall} from './state';

/** Whether the user may steer the others in the current call. */
function useHostControlsAvailable(): boolean {
  const {serverUrl = '', hostId, myUserId} = useCurrentCall() ?? {};
  const {HostControlsAllowed = false} = useCallsConfig(serverUrl);
  const roles = useObserved(() => {
    const database = findServerDatabase(serverUrl);
    return database ? observeCurrentUserRoles(database) : of('');
  }, [serverUrl]);
  return HostControlsAllowed && (hostId === myUserId || isSystemAdmin(roles ?? ''));
}

/** What a press on a participant of the current call opens. */
export function useHostMenus() {
  const call = useCurrentCall();
  const hostControlsAvailable = useHostControlsAvailable();

  function openProfile({userId}: CallSession) {
    openUserProfile({serverUrl: call?.serverUrl, userId, channelId: call?.channelId, location: Screens.CALL});
  }

  function open(session: CallSession) {
    const isHostThemselves = session.userId === call?.myUserId && call.hostId === call.myUserId;
    if (hostControlsAvailable && !isHostThemselves) {
      navigateToScreen(Screens.CALL_HOST_CONTROLS, {sessionId: session.sessionId});
    } else {
      openProfile(session);
    }
  }

  return {hostControlsAvailable, open, openProfile};
}
