import {checkTables, SCHEMAS} from '@test/database_checks/schemas';
import {emptyServerDatabase, storeRows} from '@test/server_database';

import {AGENTS_TABLES, BOARDS_TABLES, QX_TABLES, TACTORA_TABLES} from '@/constants/database';
import type {Database} from '@/database/records/database';
import {name, sql} from '@/database/records/sql';
import {IN_MEMORY, openDriver} from '@/platform/sqlite';

const {DRAFT, POST, ROLE, SYSTEM} = QX_TABLES.SERVER;

let database: Database;
beforeEach(async () => {
  database = await emptyServerDatabase();
});
afterEach(() => database.close());

test('there is a table for every name, and no other', async () => {
  const named = [QX_TABLES.SERVER, AGENTS_TABLES, BOARDS_TABLES, TACTORA_TABLES].flatMap(Object.values);
  const made = await database.select(sql`SELECT name FROM sqlite_master WHERE type = 'table'`);
  expect(new Set(made)).toEqual(new Set(named));
  expect(made).toHaveLength(named.length);
});

test.each(SCHEMAS)('every $name table can be written, observed, read and joined', async (schema) => {
  await checkTables(schema, await openDriver(IN_MEMORY));
});

test.each([
  {table: ROLE, column: 'permissions', stored: '["read",1,"write"]', read: ['read', 'write']},
  {table: ROLE, column: 'permissions', stored: 'broken', read: []},
  {table: DRAFT, column: 'files', stored: '{}', read: []},
  {table: POST, column: 'props', stored: '[1]', read: null},
  {table: POST, column: 'metadata', stored: 'broken', read: null},
  {table: SYSTEM, column: 'value', stored: 'plain text', read: 'plain text'},
])('$stored in $column of $table reads as $read', async ({table, column, stored, read}) => {
  await database.run(sql`INSERT INTO ${name(table)} (id, ${name(column)}) VALUES ('row', ${stored})`);
  expect(await database.table(table).find('row')).toHaveProperty(column, read);
});

test('a system value may be handed over as itself or as its JSON text', async () => {
  const rows = await storeRows(database.table(SYSTEM), {value: ['a']}, {value: '["a"]'});
  expect(rows.map((row) => row.value)).toEqual([['a'], ['a']]);
});
