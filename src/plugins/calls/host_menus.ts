import {of} from 'rxjs';

import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import {findServerDatabase} from '@/database/manager/open_databases';
import {observeCurrentUserRoles} from '@/database/queries/user';
import {navigateToScreen} from '@/managers/navigation/navigate';
import {openUserProfile} from '@/managers/navigation/openers';
import {isSystemAdmin} from '@/utils/user';

import {type CallSession, useCallsConfig, useCurrentCall} from './state';

/** Whether the user may control the other participants of the current call. */
function useHostControlsAvailable(): boolean {
  const {serverUrl = '', hostId, myUserId} = useCurrentCall() ?? {};
  const {HostControlsAllowed = false} = useCallsConfig(serverUrl);
  const roles = useObserved(() => {
    const database = findServerDatabase(serverUrl);
    return database ? observeCurrentUserRoles(database) : of('');
  }, [serverUrl]);
  return HostControlsAllowed && (hostId === myUserId || isSystemAdmin(roles ?? ''));
}

/** The menus that open when the user presses a participant of the current call. */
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
