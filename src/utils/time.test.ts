import {inZone} from '@/platform/time';

import {getIntlShape} from './intl';
import {formatTime, getReadableTimestamp, getRoundedTime, parseTimeString} from './time';

test.each([
  ['10:07:42', '10:30:00'],
  ['10:30:42', '10:30:42'],
  ['10:59:01', '11:00:00'],
])('%s rounds up to the half hour as %s', (time, rounded) => {
  expect(getRoundedTime(inZone(`2025-01-31T${time}Z`, 'UTC'), 30).toIsoUtc()).toBe(`2025-01-31T${rounded}.000Z`);
});

test.each([
  ['14:30', {hours: 14, minutes: 30}],
  [' 2:30 PM ', {hours: 14, minutes: 30}],
  ['230pm', {hours: 14, minutes: 30}],
  ['12 a.m.', {hours: 0, minutes: 0}],
  ['12pm', {hours: 12, minutes: 0}],
  ['9', {hours: 9, minutes: 0}],
  ['14h30', {hours: 14, minutes: 30}],
  ['9h', {hours: 9, minutes: 0}],
  ['14g30', {hours: 14, minutes: 30}],
  ['14 giờ 30', {hours: 14, minutes: 30}],
  ['9 giờ'.normalize('NFD'), {hours: 9, minutes: 0}],
  ['9 giờ 5', undefined],
  ['2:30 CH', {hours: 14, minutes: 30}],
  ['12:05 SA', {hours: 0, minutes: 5}],
  ['24:00', undefined],
  ['13pm', undefined],
  ['9:60', undefined],
  ['noon', undefined],
])('the typed time %p reads as %j', (text, time) => {
  expect(parseTimeString(text)).toEqual(time);
});

test.each([
  [65.9, '1:05', '1 minute 5 seconds'],
  [300, '5:00', '5 minutes'],
  [3725, '1:02:05', '1 hour 2 minutes 5 seconds'],
  [NaN, '0:00', '0 seconds'],
])('%p seconds are %p or %p', (seconds, short, long) => {
  expect(formatTime(seconds)).toBe(short);
  expect(formatTime(seconds, getIntlShape('en'), {long: true})).toBe(long);
});

test('a readable timestamp takes day and time from the given zone, and writes the date as other pages do', () => {
  const time = Date.parse('2025-01-31T20:00Z');
  expect(getReadableTimestamp(time, 'Asia/Tokyo', false, 'en')).toBe('Feb 1, 2025, 5:00 AM');
  expect(getReadableTimestamp(time, 'Asia/Tokyo', true, 'vi')).toBe('1 thg 2, 2025, 5:00');
});
