import {type Observable, of} from 'rxjs';

import type {CallsPolicy} from '@/database/queries/channel_rights';

// Not built yet.
export function observeChannelsWithCalls(_serverUrl: string): Observable<ReadonlySet<string>> {
  return of(new Set<string>());
}

// Not built yet.
export function observeIncomingCalls(): Observable<ReadonlyArray<{serverUrl: string; channelId: string}>> {
  return of([]);
}

// Not built yet.
export function observeCallsConfig(_serverUrl: string): Observable<CallsPolicy> {
  return of({pluginEnabled: false, DefaultEnabled: false, AllowEnableCalls: false});
}
