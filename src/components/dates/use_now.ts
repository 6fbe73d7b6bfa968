import {useSyncExternalStore} from 'react';
import {defer, merge, Observable, repeat, share, timer} from 'rxjs';

import {MINUTE, SECOND} from '@/constants/durations';
import {useServerUrl} from '@/database/server_context';
import {appState} from '@/platform/app_state';
import {serverNow} from '@/utils/server_time';

/** Timers rest while a device sleeps, so what they have missed is told when the user comes back. */
const returns$ = new Observable<void>((user) => {
  const returning = appState.onChange(() => user.next());
  return () => returning.remove();
});

/** One timer for all views, which runs as long as one of them listens. */
const atEach = (unit: number) => {
  const turns$ = merge(defer(() => timer(unit - (Date.now() % unit))).pipe(repeat()), returns$).pipe(share());
  return (listener: () => void) => {
    const listening = turns$.subscribe(listener);
    return () => listening.unsubscribe();
  };
};
const atEachMinute = atEach(MINUTE);
const atEachSecond = atEach(SECOND);

/**
 * What `read` says of the present, by the server's clock. A view that shows it is drawn again once it says something else.
 * It is asked each minute, or `by` the second.
 */
export function useNow<Fact extends boolean | number | string>(
  read: (now: number) => Fact,
  {by = 'minute'}: {by?: 'minute' | 'second'} = {},
): Fact {
  const serverUrl = useServerUrl();
  return useSyncExternalStore(by === 'minute' ? atEachMinute : atEachSecond, () => read(serverNow(serverUrl)));
}
