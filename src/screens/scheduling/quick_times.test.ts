import {inZone} from '@/platform/time';

import {quickTimesOf} from './quick_times';

// Summer time begins in Berlin on Sunday the 30th.
test.each([
  {day: 'Monday', now: '2025-03-24T08:00', times: ['2025-03-25T08', '2025-03-31T07']},
  {day: 'Thursday, in UTC still Wednesday', now: '2025-03-27T00:30', times: ['2025-03-28T08', '2025-03-31T07']},
  {day: 'Friday', now: '2025-03-28T00:30', times: ['2025-03-31T07']},
  {day: 'Saturday', now: '2025-03-29T23:30', times: ['2025-03-31T07']},
  {day: 'Sunday', now: '2025-03-30T01:00', times: ['2025-03-31T07']},
])('the quick times of a $day are at nine in the zone', ({now, times}) => {
  const offered = quickTimesOf(inZone(now, 'Europe/Berlin')).map(({time}) => time.toIsoUtc());
  expect(offered).toEqual(times.map((hour) => `${hour}:00:00.000Z`));
});
