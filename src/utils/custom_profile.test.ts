import {
  convertOptionsToDisplayValue,
  convertProfileAttributesToCustomAttributes,
  convertValueForServer,
  convertValueFromServer,
  getFieldOptions,
  sortCustomProfileAttributes,
} from './custom_profile';

const options = [
  {id: 'a', name: 'Apples'},
  {id: 'b', name: 'Beans'},
  {id: 'blank', name: ' '},
];
const food = {id: 'food', name: 'Food', type: 'multiselect', attrs: {options, sort_order: 1, value_type: 'url'}};

test.each([
  ['select', 'a', 'Apples'],
  ['select', 'gone', 'gone'],
  ['multiselect', '["a","gone","blank","b"]', 'Apples, gone, Beans'],
  ['multiselect', ' a, ,b', 'Apples, Beans'],
  ['multiselect', '', ''],
  ['text', 'a', 'a'],
])('a %s value %j is shown as %j', (type, value, shown) => {
  expect(convertOptionsToDisplayValue(value, type, getFieldOptions(food))).toBe(shown);
});

test.each([
  ['multiselect', '["a","b"]', ['a', 'b']],
  ['multiselect', ' a , ,b', ['a', 'b']],
  ['multiselect', '42', []],
  ['multiselect', '', []],
  ['text', 'a,b', 'a,b'],
])('a %s value %j is sent as %j', (type, value, sent) => {
  expect(convertValueForServer(value, type)).toEqual(sent);
});

test.each([
  ['text', null, ''],
  ['text', 0, '0'],
  ['select', ['a', 'b'], 'a'],
  ['multiselect', ['a', 'b'], '["a","b"]'],
])('a %s value %j from the server is stored as %j', (type, value, stored) => {
  expect(convertValueFromServer(value, type)).toBe(stored);
});

test('attributes are shown in the order of their fields, then by name, and those without a field last', () => {
  const site = {id: 'site', name: 'Blog', type: 'text', attrs: {sort_order: 1, value_type: 'url'}};
  const desk = {id: 'desk', name: 'Desk', type: 'text', attrs: {sort_order: 0, value_type: ''}};
  const values = ['another', 'food', 'site', 'desk'].map((fieldId) => ({fieldId, value: 'a'}));
  const shown = convertProfileAttributesToCustomAttributes(values, [food, site, desk], sortCustomProfileAttributes, {
    useDisplayType: true,
  });
  expect(shown.map(({name, type, value}) => [name, type, value])).toEqual([
    ['Desk', 'text', 'a'],
    ['Blog', 'url', 'a'],
    ['Food', 'multiselect', 'Apples'],
    ['another', 'text', 'a'],
  ]);
});
