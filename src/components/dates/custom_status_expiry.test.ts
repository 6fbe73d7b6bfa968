import {getIntlShape} from '@/utils/intl';
import {loadTranslation} from '@/utils/locale';

import {describeExpiry} from './custom_status_expiry';

const VIEWER = {zone: 'Asia/Ho_Chi_Minh', isMilitaryTime: true, now: Date.parse('2024-04-10T14:10+07:00')};

test('Vietnamese writes a near day small within the text', async () => {
  await loadTranslation('vi');
  const expiry = (time: string, showPrefix: boolean) => describeExpiry(getIntlShape('vi'), time, VIEWER, {showPrefix});
  expect(expiry('2024-04-11T00:30+07:00', true)).toBe('Đến ngày mai lúc 0:30');
  expect(expiry('2024-04-11T00:30+07:00', false)).toBe('Ngày mai lúc 0:30');
  expect(expiry('2024-04-16T23:00+07:00', true)).toBe('Đến Thứ Ba');
});

test.each([
  ['2024-04-10T14:40', 'Until 14:40', 'Today at 14:40'],
  ['2024-04-10T23:59:59.999', 'Until Today', 'Today at 23:59'],
  ['2024-04-11T00:30', 'Until Tomorrow at 0:30', 'Tomorrow at 0:30'],
  ['2024-04-16T23:00', 'Until Tuesday', 'Tuesday at 23:00'],
  ['2024-04-17T01:00', 'Until Apr 17', 'Apr 17 at 1:00'],
  ['2025-01-03T12:00', 'Until Jan 3, 2025', 'Jan 3, 2025 at 12:00'],
])('seen from 10 April 2024, %s reads "%s"', (localTime, short, full) => {
  const [intl, time] = [getIntlShape('en'), `${localTime}+07:00`];
  expect(describeExpiry(intl, time, VIEWER, {showPrefix: true})).toBe(short);
  expect(describeExpiry(intl, time, VIEWER, {showToday: true, showTimeCompulsory: true})).toBe(full);
});
