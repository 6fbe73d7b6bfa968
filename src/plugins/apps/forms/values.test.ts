/*
 * Checks how form values are tested, started and carried over a refresh. Two tables feed one field
 * at a time to `findMistakes` and `initialValues`, and a last test hands `refreshedValues` a whole
 * form. The start values of times depend on the clock, so that table runs at a faked moment, and
 * the user's zone is passed in and not read from the device.
 */
import type {AppField} from '@/types/app';
import {getIntlShape} from '@/utils/intl';

import {findMistakes} from './checks';
import {initialValues, refreshedValues} from './values';

const intl = getIntlShape('en');
const options = [
  {label: 'Red', value: 'r'},
  {label: 'Blue', value: 'b'},
];

// Only the table of start values fakes the clock, but a failed case must not leave it faked for
// the next one.
afterEach(() => jest.useRealTimers());

// The third entry is the expected text. Where it is left out, the value must pass: an empty
// optional text does, even with a `min_length` of 5.
test.each<[Partial<AppField>, AppField['value'], string?]>([
  [{type: 'text', is_required: true}, '', 'This field is required.'],
  [{type: 'text', min_length: 5}, ''],
  [{type: 'text', min_length: 5}, 'abc', 'Minimum input length is 5.'],
  [{type: 'text', subtype: 'email'}, 'mai at home', 'Must be a valid email address.'],
  [{type: 'text', subtype: 'email'}, 'mai@'],
  [{type: 'text', subtype: 'number'}, '12 kg', 'Must be a number.'],
  [{type: 'text', subtype: 'number'}, ' 1e3 '],
  [{type: 'text', subtype: 'url'}, 'example.com', 'URL must include http:// or https://.'],
  [{type: 'bool', is_required: true}, false, 'This field is required.'],
  [{type: 'bool'}, false],
  [{type: 'user', is_required: true}, '', 'This field is required.'],
  [
    {type: 'user', is_required: true},
    {label: 'Mai', value: 'anybody'},
  ],
  [{type: 'static_select', options, multiselect: true, is_required: true}, [], 'This field is required.'],
  [{type: 'static_select', options, multiselect: true}, [options[0], {value: 'g'}], 'Must be a valid option'],
  [{type: 'static_select', options}, options[1]],
  [{type: 'radio', options}, 'g', 'Must be a valid option'],
  [{type: 'date', is_required: true}, '', 'This field is required.'],
  [{type: 'date'}, 'tomorrow'],
  [{type: 'datetime'}, '14:3O', 'Must be a valid option'],
  // The user could not correct these.
  [{type: 'markdown', is_required: true}, ''],
  [{type: 'colour', is_required: true}, ''],
])('%j with %j: %s', (...[field, value, mistake]) => {
  // Every plain object inherits something called `constructor`, so a field of that name shows
  // whether values and mistakes are looked up as own entries only.
  const found = findMistakes([{name: 'constructor', ...field}], {['constructor']: value ?? ''}, intl);
  expect(Object.values(found)).toEqual(mistake ? [mistake] : []);
});

// Each row holds a field and the value it must start with. Unreadable settings, such as an unknown
// zone or a negative interval, must give the same time as if they were missing.
test.each<[Partial<AppField>, AppField['value']]>([
  [{type: 'text'}, ''],
  [{type: 'text', value: options[0]}, 'r'],
  [{type: 'bool', value: 'TRUE'}, true],
  [{type: 'bool'}, false],
  [{type: 'static_select', value: options[0]}, options[0]],
  [{type: 'date', value: 'today'}, 'today'],
  [{type: 'date', value: 'some day'}, ''],
  [{type: 'datetime'}, ''],
  // 15:37 in Kolkata, which is half an hour off.
  [{type: 'datetime', is_required: true}, '2025-03-01T10:30:00.000Z'],
  [{type: 'datetime', is_required: true, time_interval: 15}, '2025-03-01T10:15:00.000Z'],
  [{type: 'datetime', is_required: true, time_interval: -5}, '2025-03-01T10:30:00.000Z'],
  [
    {type: 'datetime', is_required: true, datetime_config: {location_timezone: 'Europe/Berlin'}},
    '2025-03-01T11:00:00.000Z',
  ],
  [{type: 'datetime', is_required: true, datetime_config: {location_timezone: 'Nowhere'}}, '2025-03-01T10:30:00.000Z'],
  [{type: 'datetime', is_required: true, min_date: 'tomorrow'}, '2025-03-01T18:30:00.000Z'],
  [{type: 'datetime', is_required: true, max_date: '2025-02-01'}, '2025-01-31T18:30:00.000Z'],
  [{type: 'datetime', is_required: true, min_date: 'soon', max_date: 'later'}, '2025-03-01T10:30:00.000Z'],
])('%j starts with %j', (field, value) => {
  // It is 15:37:20 in Kolkata then, so steps of an hour lead to 16:00 there, which is 10:30 UTC,
  // and steps of 15 minutes to 15:45, which is 10:15 UTC. In Berlin it is 11:07, so the next hour
  // is 12:00, or 11:00 UTC.
  jest.useFakeTimers({now: new Date('2025-03-01T10:07:20Z')});
  expect(initialValues({fields: [{name: 'a', ...field}]}, 'Asia/Kolkata')).toEqual({a: value});
});

test('a refreshed form keeps what was written where its app says nothing of it, and what was changed since', () => {
  const form = {
    fields: [
      {name: 'notes', type: 'text'},
      {name: 'day', type: 'date'},
      {name: 'title', type: 'text', value: 'From the app'},
      {name: 'newer', type: 'text', value: 'From the app'},
      {name: 'colour', type: 'static_select', options},
    ],
  };
  // `gone` is no longer in the form, so it must vanish although it counts as changed. `colour` is
  // a choice without a value from the app, so it is emptied where `notes` and `day` are kept.
  const before = {notes: 'Mine', day: '2025-03-02', title: 'Mine', newer: 'Mine', colour: options[0], gone: 'Mine'};
  expect(refreshedValues(form, 'Asia/Kolkata', before, new Set(['newer', 'gone']))).toEqual({
    notes: 'Mine',
    day: '2025-03-02',
    title: 'From the app',
    newer: 'Mine',
    colour: '',
  });
});
