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

import {doPing} from '@/actions/remote/ping';
import {NetworkManager} from '@/client/network_manager';
import {RETRY_DELAY} from '@/client/websocket/client';
import {SECOND} from '@/constants/durations';
import {appState} from '@/platform/app_state';
import {network} from '@/platform/network';
import type {Listen} from '@/platform/signal';
import {perServer} from '@/utils/per_server';

import {WebsocketManager} from './manager';

/**
 * The device has no network, the server does not answer, or the app is trying to connect again. `late` means that the
 * server answers, but something before it lets no events through.
 */
export type Outage = 'not_connected' | 'not_reachable' | 'connecting' | 'late';

/** Shorter interruptions are not reported, so that a connection which is opened again at once is no outage. */
const PATIENCE_MS = RETRY_DELAY + 2 * SECOND;
const PING_PERIOD_MS = 15 * SECOND;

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
      // Asks only just before the patience ends, so that a short interruption costs no request.
      const answers$ = timer(PATIENCE_MS - SECOND, PING_PERIOD_MS).pipe(
        switchMap(() => isAnswering(serverUrl)),
        startWith(false),
      );
      const verdict$ = combineLatest([answers$, timer(PATIENCE_MS)]).pipe(
        map(([answers]): Outage => (answers ? 'late' : 'not_reachable')),
      );
      return concat(of<Outage>('connecting'), socket === 'connecting' ? EMPTY : verdict$);
    }),
    // An attempt to connect is only reported after an outage.
    scan((told: Outage | undefined, outage) => (outage === 'connecting' && !told ? undefined : outage), undefined),
    distinctUntilChanged(),
  );
}

async function isAnswering(serverUrl: string) {
  const client = NetworkManager.findClient(serverUrl);
  return client !== undefined && !('error' in (await doPing(serverUrl, client)));
}

function changesOf<Value>(listen: Listen<[Value]>): Observable<Value> {
  return fromEventPattern<Value>(listen, (_handler, subscription) => subscription.remove());
}
