import {useObserved} from '@/database/hooks';
import {observeHasEverStartedSync, observeTeamsLoading} from '@/utils/team_loading';

export function useTeamsLoading(serverUrl: string): boolean {
  return useObserved(() => observeTeamsLoading(serverUrl), [serverUrl]) ?? false;
}

/** Before the first load, and while teams load, missing channels do not count as a failure. */
export function useIsInitialSync(serverUrl: string): boolean {
  const hasEverStartedSync = useObserved(() => observeHasEverStartedSync(serverUrl), [serverUrl]);
  return useTeamsLoading(serverUrl) || !hasEverStartedSync;
}
