/*
 * Checks long and overdue timers with a fake clock, and zoned times against one fixed instant.
 * That instant lies just before a change to summer time, so calendar days and plain hours give
 * different results. The zone tests also set the simulated device's time zone, which is reset
 * after each test.
 */
import {testDevice} from '@/platform/testing';

import {clockAt, inZone, minutesEastOfUtc, startTimer} from '.';
import {runOverdueTimers, startWatchedTimer} from './overdue';

const DAY = 86_400_000;
// A Saturday morning in Berlin, the day before summer time begins.
const saturday = inZone('2025-03-29T08:05:30Z', 'Europe/Berlin');

afterEach(() => {
  jest.useRealTimers();
  testDevice.reset();
});

test('a timer of two months fires on time, and can be cancelled in its last step', () => {
  jest.useFakeTimers();
  const [kept, cancelled] = [jest.fn(), jest.fn()];
  // 60 days are 5,184,000,000 ms, more than two of the longest steps of 2,147,483,647 ms. The
  // timer therefore needs three, and one millisecond before the end the third is running.
  startTimer(60 * DAY, kept);
  const timer = startTimer(60 * DAY, cancelled);
  jest.advanceTimersByTime(60 * DAY - 1);
  timer.cancel();
  expect(kept).not.toHaveBeenCalled();
  jest.advanceTimersByTime(1);
  expect([kept.mock.calls.length, cancelled.mock.calls.length]).toEqual([1, 0]);
});

test('a timer that stood still in the background is caught up once', () => {
  jest.useFakeTimers();
  const ended: string[] = [];
  startWatchedTimer(15_000, () => ended.push('due'));
  startWatchedTimer(60_000, () => ended.push('later'));
  // Moves the clock without firing timers, as a suspended app would see it. After 20 s only the
  // timer of 15 s is overdue.
  jest.setSystemTime(Date.now() + 20_000);
  runOverdueTimers();
  expect(ended).toEqual(['due']);
  // The timer that was caught up is cancelled, so running the rest must not add a second "due".
  jest.runAllTimers();
  expect(ended).toEqual(['due', 'later']);
});

// Berlin is at +1 on Saturday and at +2 from Sunday: 9:05:30 is 08:05:30Z on the first day and
// 07:05:30Z on the next.
test.each([
  ['a day later keeps the hour over summer time', saturday.plusDays(1), '2025-03-30T07:05:30.000Z'],
  ['24 hours later does not', saturday.plusHours(24), '2025-03-30T08:05:30.000Z'],
  ['next Monday at nine', saturday.startOfIsoWeek().plusWeeks(1).atHour(9), '2025-03-31T07:00:00.000Z'],
  ['the English week ends on Saturday', saturday.endOfWeek('en'), '2025-03-29T22:59:59.999Z'],
  ['the Vietnamese one on Sunday', saturday.endOfWeek('vi'), '2025-03-30T21:59:59.999Z'],
])('%s', (_name, time, expected) => {
  expect(time.toIsoUtc()).toBe(expected);
});

test.each([
  {locale: 'en', military: true, clock: '9:05'},
  {locale: 'de-AT', military: false, clock: '9:05 AM'},
  {locale: 'ko', military: false, clock: '오전 9:05'},
  {locale: 'zh-TW', military: false, clock: '上午9:05'},
  {locale: 'hu', military: false, clock: 'de. 9:05'},
  {locale: 'no such', military: false, clock: '9:05 AM'},
])('the clock in $locale shows $clock', ({locale, military, clock}) => {
  expect(saturday.clock(military, locale)).toBe(clock);
  // The cached way must agree with the direct one; 9:05 is entry 9 * 60 + 5 = 545 of its day.
  expect(clockAt(saturday.epochMs, 'Europe/Berlin', military, locale)).toBe(clock);
});

test('a language that was used leaves no trace in other times', () => {
  // The Persian week ends on Friday. The plain digits show that the result has gone back to
  // English, since Persian would write its own.
  expect(saturday.endOfWeek('fa').toDay()).toBe('2025-04-04');
  expect(inZone(saturday.epochMs, 'UTC').toDay()).toBe('2025-03-29');
});

test.each(['', 'Mars/Olympus'])('the zone "%s" has no offset, and its times are the device\'s', (zone) => {
  testDevice.facts.setTimeZone('Asia/Ho_Chi_Minh');
  expect(minutesEastOfUtc(zone, saturday.epochMs)).toBeUndefined();
  // The device's zone is at +7, so 08:05Z reads 15:05.
  expect(inZone(saturday.epochMs, zone).clock(true, 'en')).toBe('15:05');
  expect(clockAt(saturday.epochMs, zone, true, 'en')).toBe('15:05');
});
