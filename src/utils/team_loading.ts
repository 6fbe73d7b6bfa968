import type {Observable} from 'rxjs';

import {withMark} from './promises';
import {select} from './select';
import {createServerStore, type Store} from './store';

/** Each load has its own mark. A load that ends after its session must not remove one of the next session. */
const runningLoads = createServerStore<readonly symbol[]>([]);
const hasEverStartedSync = createServerStore(false);
const awaitsOtherTeams = createServerStore(false);

/** Whether any load of teams and their channels is running. */
export function observeTeamsLoading(serverUrl: string): Observable<boolean> {
  return select(runningLoads.of(serverUrl).observe(), (loads) => loads.length > 0);
}

/** Whether any load has begun since the server's data was last wiped. */
export function observeHasEverStartedSync(serverUrl: string): Observable<boolean> {
  return hasEverStartedSync.of(serverUrl).observe();
}

/** Whether a running synchronisation still has to store other teams than the first. */
export function awaitsOtherTeamsOf(serverUrl: string): Store<boolean> {
  return awaitsOtherTeams.of(serverUrl);
}

/** Counts as one load for as long as it runs. */
export function whileTeamLoads<T>(serverUrl: string, load: () => Promise<T>): Promise<T> {
  const loads = runningLoads.of(serverUrl);
  const mark = Symbol('load');
  return withMark(
    () => {
      loads.set([...loads.get(), mark]);
      hasEverStartedSync.of(serverUrl).set(true);
    },
    () => loads.set(loads.get().filter((other) => other !== mark)),
    load,
  );
}

export function resetHasEverStartedSync(serverUrl: string): void {
  hasEverStartedSync.removeServer(serverUrl);
}
