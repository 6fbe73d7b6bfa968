import {act, renderHook} from '@testing-library/react-native';

import {type Connection, type ConnectionNotice, useConnectionBanner} from './use_connection_banner';

/** A change or a wait in milliseconds, and what the bar says then. */
type Step = [Partial<Connection> | number, ConnectionNotice | undefined];

const UP = {websocketState: 'connected'} as const;
const DOWN = {websocketState: 'not_connected'} as const;
const SLOW = {networkPerformanceState: 'slow'} as const;
const FAST = {networkPerformanceState: 'normal'} as const;

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test.each<{name: string; start: Pick<Connection, 'websocketState'>; steps: Step[]}>([
  {
    name: 'is silent about the first connection, and tells of a loss until it is over',
    start: DOWN,
    steps: [
      [{websocketState: 'connecting'}, undefined],
      [UP, undefined],
      [DOWN, 'not_connected'],
      [9000, 'not_connected'],
      [{websocketState: 'connecting'}, 'connecting'],
      [UP, 'connected'],
      [2000, undefined],
    ],
  },
  {
    name: 'tells of a loss during "restored" afterwards',
    start: UP,
    steps: [
      [DOWN, 'not_connected'],
      [UP, 'connected'],
      [DOWN, 'connected'],
      [2000, 'not_connected'],
    ],
  },
  {
    name: 'puts a missing network first, for a moment',
    start: UP,
    steps: [
      [{...DOWN, isUnreachable: true}, 'not_reachable'],
      [2000, undefined],
      [{isUnreachable: false}, 'not_connected'],
    ],
  },
  {
    name: 'says "slow" once each time that the app is in front',
    start: UP,
    steps: [
      [SLOW, 'slow'],
      [2000, undefined],
      [FAST, undefined],
      [SLOW, undefined],
      [{isInForeground: false}, undefined],
      [{isInForeground: true}, 'slow'],
      [{isInForeground: false}, undefined],
    ],
  },
])('the connection banner $name', ({start, steps}) => {
  let connection: Connection = {...start, ...FAST, isUnreachable: false, isInForeground: true};
  const {result, rerender} = renderHook(useConnectionBanner, {initialProps: connection});
  const said = [];
  for (const [step] of steps) {
    if (typeof step === 'number') {
      act(() => jest.advanceTimersByTime(step));
    } else {
      connection = {...connection, ...step};
      rerender(connection);
    }
    said.push(result.current.visible ? result.current.notice : undefined);
  }
  expect(said).toEqual(steps.map(([, notice]) => notice));
});
