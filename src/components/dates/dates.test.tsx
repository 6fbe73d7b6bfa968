import {act, render, screen} from '@testing-library/react-native';
import {createIntl} from 'react-intl';

import {LocaleProvider} from '@/components/providers/locale_provider';
import {inZone} from '@/platform/time';
import {getIntlConfig} from '@/utils/locale';

import {FormattedDate} from './formatted_date';
import {FormattedRelativeTime} from './formatted_relative_time';
import {getFriendlyDate} from './friendly_date';

const NOW = Date.parse('2025-03-05T10:01:00Z');

beforeEach(() => jest.useFakeTimers({now: NOW}));
afterEach(() => jest.useRealTimers());

test.each<[value: string, text: string, locale?: string]>([
  ['2025-03-05T10:01:30Z', 'Now'],
  ['2025-03-05T09:02:00Z', '59 min. ago'],
  ['2025-03-05T08:59:00Z', '2 hours ago'],
  ['2025-03-04T09:00:00Z', 'yesterday'],
  ['2025-02-10T10:00:00Z', '23 days ago'],
  ['2025-02-04T10:00:00Z', 'last month'],
  ['2025-04-02T10:00:00Z', 'in 28 days'],
  ['2024-11-30T10:00:00Z', '4 months ago'],
  ['2023-12-31T10:00:00Z', '2 years ago'],
  ['2025-03-06T12:00:00Z', 'ngày mai', 'vi'],
])('getFriendlyDate of %s is "%s"', (value, text, locale = 'en') => {
  expect(getFriendlyDate(createIntl(getIntlConfig(locale)), value, NOW)).toBe(text);
});

test.each([
  {zone: 'America/Los_Angeles', now: '2025-03-03T10:00', value: '2025-03-04T20:00', text: 'tomorrow'},
  {zone: 'America/Los_Angeles', now: '2025-03-31T10:00', value: '2025-01-31T20:00', text: '2 months ago'},
  {zone: 'Asia/Ho_Chi_Minh', now: '2025-03-03T09:00', value: '2025-03-05T06:00', text: 'in 2 days'},
  {zone: 'Asia/Ho_Chi_Minh', now: '2025-03-03T09:00', value: '2026-01-01T03:00', text: 'in 10 months'},
])('in $zone $value is "$text" on $now', ({zone, now, value, text}) => {
  const intl = createIntl({...getIntlConfig('en'), timeZone: zone});
  expect(getFriendlyDate(intl, inZone(value, zone).epochMs, inZone(now, zone).epochMs)).toBe(text);
});

test.each([
  {name: "the user's zone", value: NOW, timezone: 'Pacific/Kiritimati', text: 'Mar 6, 2025'},
  {name: "the device's zone for an unknown one", value: NOW, timezone: 'Moon/Base', text: 'Mar 5, 2025'},
  {name: 'a word for what is no date', value: 'soon', timezone: '', text: 'Unknown'},
])('FormattedDate takes $name', ({value, timezone, text}) => {
  render(<FormattedDate value={value} timezone={timezone} />, {wrapper: LocaleProvider});
  expect(screen.root).toHaveTextContent(text);
});

test('FormattedRelativeTime follows the clock', () => {
  render(<FormattedRelativeTime value={NOW} />, {wrapper: LocaleProvider});
  act(() => jest.advanceTimersByTime(120_000));
  expect(screen.root).toHaveTextContent('2 minutes ago');
});
