import {useObserved} from '@/database/hooks';
import {select} from '@/utils/select';
import {getHasEverStartedSyncSubject, getLoadingTeamChannelsSubject} from '@/utils/team_loading';

export function useTeamsLoading(serverUrl: string): boolean {
  return useObserved(() => select(getLoadingTeamChannelsSubject(serverUrl), Boolean), [serverUrl]) ?? false;
}

/** While this holds, missing channels are no failure yet. */
export function useIsInitialSync(serverUrl: string): boolean {
  const hasEverStartedSync = useObserved(() => getHasEverStartedSyncSubject(serverUrl), [serverUrl]);
  return useTeamsLoading(serverUrl) || !hasEverStartedSync;
}
