import {useEffect} from 'react';

import {storeLastViewedTeamIdAndServer} from '@/actions/local/global';
import {autoUpdateTimezone, refetchCurrentUser} from '@/actions/remote/current_user';
import {useObserved, useObservedAll} from '@/database/hooks';
import {getAllServers} from '@/database/queries/servers';
import {observeCurrentTeamId, observeCurrentUserId} from '@/database/queries/system';
import {observeCurrentUser} from '@/database/queries/user';
import {useServer, useServerUrl} from '@/database/server_context';
import {addSentryContext} from '@/managers/crash/reports';
import {useAppState} from '@/platform/app_state';
import {startDetached} from '@/utils/detached';
import {select} from '@/utils/select';

/** Keeps up to date what others know of this user and this device. */
export function useSessionUpkeep(): void {
  const serverUrl = useServerUrl();
  useLastViewedTeam();
  useMissingUser();
  useTimezone();
  useEffect(() => startDetached(addSentryContext(serverUrl), 'addSentryContext'), [serverUrl]);
}

function useLastViewedTeam() {
  const {database} = useServer();
  const teamId = useObserved(() => observeCurrentTeamId(database), [database]);
  useEffect(() => {
    if (teamId) {
      startDetached(storeLastViewedTeamIdAndServer(teamId), 'Storing the last team');
    }
  }, [teamId]);
}

function useMissingUser() {
  const {serverUrl, database} = useServer();
  const {userId, isStored} =
    useObservedAll(
      () => ({userId: observeCurrentUserId(database), isStored: select(observeCurrentUser(database), Boolean)}),
      [database],
    ) ?? {};
  useEffect(() => {
    if (isStored === false) {
      startDetached(refetchCurrentUser(serverUrl, userId), 'Fetching the current user');
    }
  }, [serverUrl, userId, isStored]);
}

/** The device may have travelled while the app was away. */
function useTimezone() {
  const serverUrl = useServerUrl();
  const isActive = useAppState() === 'active';
  useEffect(() => startDetached(updateTimezoneIfNeeded(serverUrl), 'Localize change'), [serverUrl]);
  useEffect(() => {
    if (isActive) {
      startDetached(autoUpdateTimezone(serverUrl), 'Localize change');
    }
  }, [serverUrl, isActive]);
}

/** Updates the signed-in servers in the background. */
async function updateTimezoneIfNeeded(activeUrl: string) {
  const others = (await getAllServers()).filter(({url, lastActiveAt}) => url !== activeUrl && lastActiveAt > 0);
  await Promise.all(others.map(({url}) => autoUpdateTimezone(url)));
}
