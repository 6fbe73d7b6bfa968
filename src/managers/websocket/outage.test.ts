import {BehaviorSubject} from 'rxjs';

import {testDevice} from '@/platform/testing';

import type {WebsocketState} from './connection';
import {WebsocketManager} from './manager';
import {observeOutage, type Outage} from './outage';

/** A change of state, or a wait in milliseconds, and the outage that is reported then. */
type Step = [WebsocketState | 'offline' | 'online' | number, Outage | undefined];

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test.each<{name: string; steps: Step[]}>([
  {
    name: 'a short gap is not told',
    steps: [
      [2000, undefined],
      ['connected', undefined],
      ['not_connected', undefined],
      [2000, undefined],
      ['connected', undefined],
    ],
  },
  {
    name: 'a server that is away is told, also from the start',
    steps: [
      [5000, 'not_reachable'],
      [60_000, 'not_reachable'],
      ['connected', undefined],
    ],
  },
  {
    name: 'a missing network is told at once and as long as it lasts',
    steps: [
      ['offline', 'not_connected'],
      [60_000, 'not_connected'],
      ['online', 'connecting'],
      [5000, 'not_reachable'],
    ],
  },
])('$name', async ({name, steps}) => {
  const socket = new BehaviorSubject<WebsocketState>('not_connected');
  jest.spyOn(WebsocketManager, 'observeWebsocketState').mockReturnValue(socket);
  let outage: Outage | undefined;
  const subscription = observeOutage(name).subscribe((value) => (outage = value));
  await jest.advanceTimersByTimeAsync(0);

  const told = steps.map(([step]) => {
    if (typeof step === 'number') {
      jest.advanceTimersByTime(step);
    } else if (step === 'offline' || step === 'online') {
      testDevice.network.set({isConnected: step === 'online'});
    } else {
      socket.next(step);
    }
    return outage;
  });
  subscription.unsubscribe();
  expect(told).toEqual(steps.map(([, expected]) => expected));
});
