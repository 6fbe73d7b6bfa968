import {act, renderHook} from '@testing-library/react-native';

import {type Connection, type ConnectionNotice, useConnectionBanner} from './use_connection_banner';

/** A change or a wait in milliseconds, and what the bar says then. */
type Step = [Partial<Connection> | number, ConnectionNotice | undefined];

const UP = {outage: undefined};
const DOWN = {outage: 'not_connected'} as const;
const SLOW = {isSlow: true};
const FAST = {isSlow: false};

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test.each<{name: string; steps: Step[]}>([
  {
    name: 'tells of an outage until it is over, and then of its end',
    steps: [
      [DOWN, 'not_connected'],
      [9000, 'not_connected'],
      [{outage: 'connecting'}, 'connecting'],
      [UP, 'connected'],
      [2000, undefined],
    ],
  },
  {
    name: 'takes "restored" back when the line drops again',
    steps: [
      [DOWN, 'not_connected'],
      [UP, 'connected'],
      [DOWN, 'not_connected'],
      [2000, 'not_connected'],
    ],
  },
  {
    name: 'says "slow" once each time that the app is in front',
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
])('the connection banner $name', ({steps}) => {
  let connection: Connection = {...UP, ...FAST, isInForeground: true};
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
