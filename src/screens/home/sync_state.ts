import {useObserved} from '@/database/hooks';
import {observeHasEverStartedSync, observeTeamsLoading} from '@/utils/team_loading';

export function useTeamsLoading(serverUrl: string): boolean {
  return useObserved(() => observeTeamsLoading(serverUrl), [serverUrl]) ?? false;
}

/** While this holds, missing channels are no failure yet. */
export function useIsInitialSync(serverUrl: string): boolean {
  const hasEverStartedSync = useObserved(() => observeHasEverStartedSync(serverUrl), [serverUrl]);
  return useTeamsLoading(serverUrl) || !hasEverStartedSync;
}
