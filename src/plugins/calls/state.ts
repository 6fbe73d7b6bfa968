import {type Observable, of} from 'rxjs';

// Not built yet.
export function observeChannelsWithCalls(_serverUrl: string): Observable<ReadonlySet<string>> {
  return of(new Set<string>());
}

// Not built yet.
export function observeIncomingCalls(): Observable<ReadonlyArray<{serverUrl: string; channelId: string}>> {
  return of([]);
}
