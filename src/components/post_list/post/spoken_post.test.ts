import {createIntl} from 'react-intl';

import {inZone} from '@/platform/time';
import {getIntlConfig} from '@/utils/locale';

import {spokenDay} from './spoken_post';

test.each([
  {time: '2025-03-05T17:30:00Z', zone: 'Europe/Paris', day: ''},
  // There it is half past one in the night.
  {time: '2025-03-05T16:30:00Z', zone: 'Asia/Ho_Chi_Minh', day: 'yesterday'},
  {time: '2025-03-03T12:00:00Z', zone: 'Europe/Paris', day: 'March 3'},
  {time: '2025-03-03T12:00:00Z', zone: 'Europe/Paris', day: '3 tháng 3', locale: 'vi'},
  {time: '2024-12-24T12:00:00Z', zone: 'Europe/Paris', day: 'December 24, 2024'},
])('a message of $time in $zone is from "$day"', ({time, zone, day, locale = 'en'}) => {
  const intl = createIntl({...getIntlConfig(locale), timeZone: zone});
  const today = inZone('2025-03-05T18:30:00Z', zone).startOfDay().epochMs;
  expect(spokenDay(intl, Date.parse(time), today)).toBe(day);
});
