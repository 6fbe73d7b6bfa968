import {stopClock} from '@test/clock';

import {DAY, HOUR} from '@/constants/durations';
import {getIntlShape} from '@/utils/intl';

import {getDueDateString} from './due_date';

const NOW = Date.UTC(2024, 3, 10, 18);

beforeEach(() => {
  stopClock();
  jest.setSystemTime(NOW);
});

test.each([
  [undefined, false, 'None'],
  [0, true, 'None'],
  // In Hanoi the next day has begun.
  [NOW, false, 'Thursday, April 11 at 1:00\u00a0AM'],
  [NOW + 23 * HOUR, false, 'Friday, April 12 at 12:00\u00a0AM'],
  [NOW - 23 * HOUR, false, 'Wednesday, April 10 at 2:00\u00a0AM'],
  [NOW + DAY, false, 'Friday, April 12'],
  [NOW + DAY, true, 'Friday, April 12 at 1:00\u00a0AM'],
])('%s, with its time: %s, reads "%s"', (dueDate, showsTime, text) => {
  const clock = {zone: 'Asia/Ho_Chi_Minh', isMilitaryTime: false};
  expect(getDueDateString(getIntlShape('en'), dueDate, clock, {showsTime})).toBe(text);
});
