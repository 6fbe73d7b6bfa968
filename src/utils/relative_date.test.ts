import {getDateValue, resolveRelativeDate} from './relative_date';

const ZONE = 'America/New_York';

// In that zone it is still 21:15 of the 31st of January.
beforeEach(() => jest.useFakeTimers({now: new Date('2025-02-01T02:15:20Z')}));

test.each([
  ['TODAY', undefined, '2025-02-01'],
  ['today', ZONE, '2025-01-31'],
  ['Yesterday', ZONE, '2025-01-30'],
  ['-2w', ZONE, '2025-01-17'],
  ['+1m', ZONE, '2025-02-28'],
  ['+1M', ZONE, '2025-02-01T02:16:20.000Z'],
  ['-30S', ZONE, '2025-02-01T02:14:50.000Z'],
  ['+1D', ZONE, '+1D'],
  ['+12345d', ZONE, '+12345d'],
  ['constructor', ZONE, 'constructor'],
])('%s in %s is %s', (text, zone, expected) => {
  expect(resolveRelativeDate(text, zone)).toBe(expected);
});

test.each([
  ['tomorrow', false, '2025-02-01 00:00:00'],
  ['tomorrow', true, '2025-02-01 21:15:00'],
  ['+3H', true, '2025-02-01 00:15:20'],
  ['2025-03-01', true, '2025-03-01 00:00:00'],
  ['2025-03-01T12:00:00Z', true, '2025-03-01 07:00:00'],
  ['2025-02-30', true, undefined],
  ['soon', true, undefined],
  [5, true, undefined],
])('the value %s, keeping the time: %s, is %s', (value, keepsTime, expected) => {
  expect(getDateValue(value, ZONE, keepsTime)?.format('YYYY-MM-DD HH:mm:ss', 'en')).toBe(expected);
});
