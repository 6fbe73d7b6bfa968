import {inZone} from '@/platform/time';

import {calculateExpiryTime, draftOf} from './draft';

const WEDNESDAY = inZone('2024-04-10T14:07:25', 'Asia/Ho_Chi_Minh');

test.each([
  ['thirty_minutes', 'en', '2024-04-10T07:37:00.000Z'],
  ['one_hour', 'en', '2024-04-10T08:07:00.000Z'],
  ['four_hours', 'en', '2024-04-10T11:07:00.000Z'],
  ['today', 'en', '2024-04-10T16:59:59.999Z'],
  ['this_week', 'en', '2024-04-13T16:59:59.999Z'],
  ['this_week', 'vi', '2024-04-14T16:59:59.999Z'],
  ['date_and_time', 'en', '2024-04-10T07:30:00.000Z'],
  ['', 'en', ''],
])('a status for "%s" in %s ends at "%s"', (duration, locale, end) => {
  expect(calculateExpiryTime(draftOf({text: 'Out', duration}, WEDNESDAY), WEDNESDAY, locale)).toBe(end);
});
