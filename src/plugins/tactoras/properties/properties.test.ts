import {emptyServerDatabase, storeRows} from '@test/server_database';
import {firstValueFrom} from 'rxjs';

import {TACTORA_TABLES} from '@/constants/database';

import {observeRunProperties} from './properties';

const {TACTORA_RUN_ATTRIBUTE, TACTORA_RUN_ATTRIBUTE_VALUE} = TACTORA_TABLES;

const OPTIONS = [
  {id: 'a', name: 'Android'},
  {id: 'b', name: 'Browser'},
];

async function propertiesOf(
  fields: Array<{id: string; type?: string; attrs?: string; deleteAt?: number}>,
  values: Record<string, string> = {},
) {
  const database = await emptyServerDatabase();
  const place = {name: 'Field', type: 'text', targetId: 'run', targetType: 'run'};
  await storeRows(database.table(TACTORA_RUN_ATTRIBUTE), ...fields.map((field) => ({...place, ...field})));
  await storeRows(
    database.table(TACTORA_RUN_ATTRIBUTE_VALUE),
    ...Object.entries(values).map(([attributeId, value]) => ({id: attributeId, attributeId, runId: 'run', value})),
  );
  return firstValueFrom(observeRunProperties(database, 'run'));
}

test.each([
  ['text', 'a, b', 'a, b', []],
  ['select', 'b', 'Browser', ['b']],
  ['select', 'gone', 'gone', ['gone']],
  ['select', '', '', []],
  ['multiselect', '["a","gone"]', 'Android, gone', ['a', 'gone']],
  ['multiselect', ' a , b,, ', 'Android, Browser', ['a', 'b']],
  ['multiselect', '[]', '', []],
])('a %s with the value %j reads "%s"', async (type, value, text, selectedIds) => {
  const attrs = JSON.stringify({options: OPTIONS});
  expect(await propertiesOf([{id: 'field', type, attrs}], {field: value})).toMatchObject([{text, selectedIds}]);
});

test('fields come in the order of the server, and those without a place in it last', async () => {
  const properties = await propertiesOf([
    {id: 'broken', attrs: '{'},
    {id: 'text', attrs: '{"sort_order": "0"}'},
    {id: 'second', attrs: '{"sort_order": 2}'},
    {id: 'deleted', attrs: '{"sort_order": 0}', deleteAt: 1},
    {id: 'first', attrs: '{"sort_order": 1, "options": [null, {"id": 3}]}', type: 'select'},
  ]);
  expect(properties.map(({id}) => id)).toEqual(['first', 'second', 'broken', 'text']);
  expect(properties[0].options).toEqual([]);
});
