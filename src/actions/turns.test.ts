import {setSocketClient} from '@/client/websocket/registry';
import {SECOND} from '@/constants/durations';
import {delay} from '@/utils/promises';

import {inTurnOf, noteEvent} from './turns';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test.each([
  {seconds: 14, eventIn: 'channel', syncs: 0},
  {seconds: 16, eventIn: 'other', syncs: 0},
  {seconds: 16, eventIn: 'channel', syncs: 1},
])('a synchronisation follows an answer that may have undone newer events: %j', async ({seconds, eventIn, syncs}) => {
  const serverUrl = `https://after-${seconds}-${eventIn}.example.com`;
  const noteGap = jest.fn();
  setSocketClient(serverUrl, {noteGap} as never);
  const working = inTurnOf(serverUrl, ['channel'], () => delay(seconds * SECOND));
  await jest.advanceTimersByTimeAsync(SECOND);
  noteEvent(serverUrl, [eventIn]);
  await jest.advanceTimersByTimeAsync(20 * SECOND);
  await working;
  expect(noteGap).toHaveBeenCalledTimes(syncs);
});
