import {fromFieldText} from './field_text';

const JANUARY = '2025-01-31T21:30:00-05:00';
const CLOCKS_GO_FORWARD = '2025-03-09T21:30:00-04:00';

test.each<{name: string; mode: 'date' | 'time'; text: string; chosen: string; value?: string}>([
  {name: 'a day keeps the time in the zone', mode: 'date', text: '2025-02-10', chosen: '2025-02-11T02:30:00.000Z'},
  {name: 'a day in summer time keeps it too', mode: 'date', text: '2025-03-09', chosen: '2025-03-10T01:30:00.000Z'},
  {name: "a time keeps the zone's day", mode: 'time', text: '08:15', chosen: '2025-01-31T13:15:00.000Z'},
  {name: 'a time goes to the nearest step', mode: 'time', text: '08:24', chosen: '2025-01-31T13:30:00.000Z'},
  {
    name: 'a time that the clocks leave out is an hour later',
    value: CLOCKS_GO_FORWARD,
    mode: 'time',
    text: '02:30',
    chosen: '2025-03-09T07:30:00.000Z',
  },
])('fromFieldText: $name', ({mode, text, chosen, value = JANUARY}) => {
  const choice = {value: new Date(value), mode, minuteInterval: 15, timeZoneName: 'America/New_York'};
  const date = fromFieldText(text, choice);
  expect(date.toISOString()).toBe(chosen);
});
