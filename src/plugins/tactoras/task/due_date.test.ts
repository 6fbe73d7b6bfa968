import {DAY, HOUR} from '@/constants/durations';
import {getIntlShape} from '@/utils/intl';

import {getDueDateString} from './due_date';

const NOW = Date.UTC(2024, 3, 10, 18);

test.each([
  [undefined, NOW, 'None'],
  [0, undefined, 'None'],
  // In Hanoi the next day has begun.
  [NOW, NOW, 'Thursday, April 11 at 1:00\u00a0AM'],
  [NOW + 23 * HOUR, NOW, 'Friday, April 12 at 12:00\u00a0AM'],
  [NOW - 23 * HOUR, NOW, 'Wednesday, April 10 at 2:00\u00a0AM'],
  [NOW + DAY, NOW, 'Friday, April 12'],
  [NOW + DAY, undefined, 'Friday, April 12 at 1:00\u00a0AM'],
])('%s, seen from %s, reads "%s"', (dueDate, now, text) => {
  const clock = {zone: 'Asia/Ho_Chi_Minh', isMilitaryTime: false};
  expect(getDueDateString(getIntlShape('en'), dueDate, clock, now)).toBe(text);
});
