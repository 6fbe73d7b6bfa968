import {fromFieldText} from './field_text';

test.each([
  {name: 'a day keeps the time in the zone', mode: 'date', text: '2025-02-10', chosen: '2025-02-11T02:30:00.000Z'},
  {name: 'a day in summer time keeps it too', mode: 'date', text: '2025-03-09', chosen: '2025-03-10T01:30:00.000Z'},
  {name: "a time keeps the zone's day", mode: 'time', text: '08:15', chosen: '2025-01-31T13:15:00.000Z'},
  {name: 'a time goes to the nearest step', mode: 'time', text: '08:24', chosen: '2025-01-31T13:30:00.000Z'},
] as const)('fromFieldText: $name', ({mode, text, chosen}) => {
  const value = new Date('2025-01-31T21:30:00-05:00');
  const date = fromFieldText(text, {value, mode, minuteInterval: 15, timeZoneName: 'America/New_York'});
  expect(date.toISOString()).toBe(chosen);
});
