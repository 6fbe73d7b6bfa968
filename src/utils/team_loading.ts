import {BehaviorSubject} from 'rxjs';

import {perServer} from './per_server';
import {withMark} from './promises';

const runningLoads = perServer(() => new BehaviorSubject(0));
const hasEverStartedSync = perServer(() => new BehaviorSubject(false));
const awaitsOtherTeams = perServer(() => new BehaviorSubject(false));

/** How many loads of teams and their channels are running. */
export function getLoadingTeamChannelsSubject(serverUrl: string): BehaviorSubject<number> {
  return runningLoads.get(serverUrl);
}

/** Whether any load has begun since the server's data was last wiped. */
export function getHasEverStartedSyncSubject(serverUrl: string): BehaviorSubject<boolean> {
  return hasEverStartedSync.get(serverUrl);
}

/** Whether the user has teams beside the first one that a running synchronisation has yet to store. */
export function getAwaitsOtherTeamsSubject(serverUrl: string): BehaviorSubject<boolean> {
  return awaitsOtherTeams.get(serverUrl);
}

/** Whoever calls it with true calls it with false once, however the load ends. */
function setTeamLoading(serverUrl: string, isLoading: boolean): void {
  const count = runningLoads.get(serverUrl);
  count.next(count.value + (isLoading ? 1 : -1));

  const hasStarted = hasEverStartedSync.get(serverUrl);
  if (isLoading && !hasStarted.value) {
    hasStarted.next(true);
  }
}

/** Counts as one load for as long as it runs. */
export function whileTeamLoads<T>(serverUrl: string, load: () => Promise<T>): Promise<T> {
  return withMark(
    () => setTeamLoading(serverUrl, true),
    () => setTeamLoading(serverUrl, false),
    load,
  );
}

export function resetHasEverStartedSync(serverUrl: string): void {
  hasEverStartedSync.get(serverUrl).next(false);
}
