import {useSyncExternalStore} from 'react';
import {defer, merge, Observable, repeat, share, timer} from 'rxjs';

import {MINUTE, SECOND} from '@/constants/durations';
import {useServerUrl} from '@/database/server_context';
import {appState} from '@/platform/app_state';
import {perServer} from '@/utils/per_server';
import {observeCorrections, serverNow} from '@/utils/server_time';

/** Timers rest while a device sleeps, so what they have missed is told when the user comes back. */
const returns$ = new Observable<void>((user) => {
  const returning = appState.onChange(() => user.next());
  return () => returning.remove();
});

/**
 * Tells when the server's clock begins a new `unit`. All views share one timer, which runs while any of them listens.
 */
function atEach(unit: number, serverUrl: string) {
  const turns$ = defer(() => timer(unit - (serverNow(serverUrl) % unit))).pipe(repeat());
  const news$ = merge(turns$, returns$, observeCorrections(serverUrl)).pipe(share());
  return (listener: () => void) => {
    const listening = news$.subscribe(listener);
    return () => listening.unsubscribe();
  };
}

const clocks = perServer((serverUrl) => ({minute: atEach(MINUTE, serverUrl), second: atEach(SECOND, serverUrl)}));

/**
 * What `read` gives for the present, by the server's clock. It is called each minute, or `by` the second, and the view
 * is drawn again when its result has changed.
 */
export function useNow<Fact extends boolean | number | string>(
  read: (now: number) => Fact,
  {by = 'minute'}: {by?: 'minute' | 'second'} = {},
): Fact {
  const serverUrl = useServerUrl();
  return useSyncExternalStore(clocks.get(serverUrl)[by], () => read(serverNow(serverUrl)));
}
