import {HOUR, SECOND} from '@/constants/durations';

import {noteServerTime, toServerTime} from './server_time';

const NOON = Date.UTC(2026, 0, 1, 12);

test.each([
  {name: 'agrees', asked: NOON - 100, told: 'Thu, 01 Jan 2026 12:00:00 GMT', error: 0},
  {name: 'agrees over a slow line', asked: NOON - 20 * SECOND, told: 'Thu, 01 Jan 2026 11:59:50 GMT', error: 0},
  {name: 'is behind by an hour', asked: NOON - 100, told: 'Thu, 01 Jan 2026 13:00:00 GMT', error: HOUR},
  {name: 'is ahead by an hour', asked: NOON - 100, told: 'Thu, 01 Jan 2026 11:00:00 GMT', error: -HOUR},
  {name: 'is compared with nothing', asked: NOON, told: undefined, error: 0},
])('this device’s clock $name', ({name, asked, told, error}) => {
  noteServerTime(name, told, {startTime: asked, endTime: NOON});
  expect(Math.abs(toServerTime(name, NOON) - NOON - error)).toBeLessThanOrEqual(2 * SECOND);
  expect(toServerTime(name, NOON) === NOON).toBe(error === 0);
});
