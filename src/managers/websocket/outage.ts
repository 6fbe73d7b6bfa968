import {
  combineLatest,
  concat,
  defer,
  distinctUntilChanged,
  EMPTY,
  filter,
  fromEventPattern,
  map,
  type Observable,
  of,
  scan,
  shareReplay,
  skip,
  startWith,
  switchMap,
  timer,
} from 'rxjs';

import {SECOND} from '@/constants/durations';
import {appState} from '@/platform/app_state';
import {network} from '@/platform/network';
import type {Listen} from '@/platform/signal';
import {perServer} from '@/utils/per_server';

import {WebsocketManager} from './manager';

/** The device has no network, the server does not answer, or the app is trying to connect again. */
export type Outage = 'not_connected' | 'not_reachable' | 'connecting';

/** Shorter interruptions are not reported. */
const PATIENCE_MS = 5 * SECOND;

const outages = perServer((serverUrl) => followOutage(serverUrl).pipe(shareReplay({bufferSize: 1, refCount: true})));

/** All callers share one stream, so that a screen which opens during an outage knows of it at once. */
export function observeOutage(serverUrl: string): Observable<Outage | undefined> {
  return outages.get(serverUrl);
}

/** Emits whenever the server is in reach again. */
export function observeReturn(serverUrl: string): Observable<unknown> {
  return WebsocketManager.observeWebsocketState(serverUrl).pipe(
    skip(1),
    filter((state) => state === 'connected'),
  );
}

function followOutage(serverUrl: string) {
  const hasNetwork$ = concat(
    defer(() => network.read()),
    changesOf(network.onChange),
  ).pipe(
    map(({isConnected, isInternetReachable}) => isConnected && isInternetReachable !== false),
    distinctUntilChanged(),
  );
  const isInFront$ = changesOf(appState.onChange).pipe(
    startWith(appState.current()),
    map((state) => state === 'active'),
  );
  return combineLatest([WebsocketManager.observeWebsocketState(serverUrl), hasNetwork$, isInFront$]).pipe(
    switchMap(([socket, hasNetwork, isInFront]): Observable<Outage | undefined> => {
      // An open socket counts more than the device's opinion: a server in the same building needs no internet.
      if (socket === 'connected' || !isInFront) {
        return of(undefined);
      }
      if (!hasNetwork) {
        return of('not_connected');
      }
      const verdict$ = timer(PATIENCE_MS).pipe(map((): Outage => 'not_reachable'));
      return concat(of<Outage>('connecting'), socket === 'connecting' ? EMPTY : verdict$);
    }),
    // An attempt to connect is only reported after an outage.
    scan((told: Outage | undefined, outage) => (outage === 'connecting' && !told ? undefined : outage), undefined),
    distinctUntilChanged(),
  );
}

function changesOf<Value>(listen: Listen<[Value]>): Observable<Value> {
  return fromEventPattern<Value>(listen, (_handler, subscription) => subscription.remove());
}
