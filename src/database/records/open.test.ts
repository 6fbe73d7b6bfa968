/*
 * Checks what opening a database does to data that an earlier opening stored, and how failures
 * reach the caller. The migration and refusal tests start from one driver that holds a version 1
 * database, and open it again with other options. The later tests open whole libraries, in memory
 * or in a named file.
 */
import {IN_MEMORY, openDriver} from '@/platform/sqlite';
import {control} from '@/platform/sqlite/driver.sim';

import {json, number, string, tableSchema} from './columns';
import {model} from './model';
import {type MigrationStep, NewerDataError, openDatabase} from './open';
import {sql} from './sql';
import {BookModel, openLibrary} from './testing';

const generateId = () => 'generated';

/**
 * Returns the driver, not the database, so that a test can open the same data again as a newer app
 * would.
 */
async function firstVersion() {
  const driver = await openDriver(IN_MEMORY);
  const models = [model(tableSchema('Book', {title: string}))];
  const database = await openDatabase({name: 'old', driver, models, version: 1, generateId});
  await database.run(sql`INSERT INTO Book VALUES ('a', 'Ants')`);
  return driver;
}

test('a migration that fails at its last step changes nothing, and can be run again', async () => {
  const driver = await firstVersion();
  const told: string[] = [];
  const columns = {shelfId: string, pages: number, note: string.optional, tags: json(String)};
  // The migrations are listed newest first on purpose: `last` may use `pages`, which exists only
  // once version 2 has run.
  const migrate = (last: MigrationStep) =>
    openDatabase({
      name: 'new',
      driver,
      models: [BookModel],
      version: 3,
      generateId,
      migrations: [
        {version: 3, steps: [last]},
        {version: 2, steps: [{addColumns: {table: 'Book', columns}}]},
      ],
      callbacks: {
        onStart: () => told.push('start'),
        onSuccess: () => told.push('success'),
        onError: () => told.push('error'),
      },
    });

  // Fails after the columns were added. Were they not rolled back, the next call would add them
  // twice and fail.
  await expect(migrate({sql: sql`DROP TABLE Missing`})).rejects.toThrow('no such table');
  const database = await migrate({sql: sql`UPDATE Book SET pages = pages + 7`});
  // The stored version is 3 by now, so this step never runs and no callback is told.
  await migrate({sql: sql`DROP TABLE Book`});

  expect(told).toEqual(['start', 'error', 'start', 'success']);
  // The row is older than the columns and takes their defaults: `pages` is 0 + 7 = 7.
  expect(await database.table('Book').where({title: 'Ants', shelfId: '', pages: 7, note: null}).fetchIds()).toEqual([
    'a',
  ]);
  expect(await database.select(sql`SELECT name FROM sqlite_schema WHERE name LIKE 'Book%' AND type = 'index'`)).toEqual(
    ['Book_shelf_id', 'Book_shelf_id_pages'],
  );
});

// From 1 to 3 takes two migrations, and only one is given.
test.each([
  {name: 'a gap in the migrations', stored: 1, error: new Error('No migration leads from version 1 to 3')},
  {name: 'a database of a newer app', stored: 4, error: expect.any(NewerDataError)},
])('$name is refused', async ({stored, error}) => {
  const driver = await firstVersion();
  await driver.write([{text: `PRAGMA user_version = ${stored}`, args: []}]);
  const migrations = [{version: 3, steps: []}];
  const opening = openDatabase({name: 'new', driver, models: [], version: 3, migrations, generateId});
  await expect(opening).rejects.toEqual(error);
});

test('databases in memory share no rows', async () => {
  const [one, other] = [await openLibrary(), await openLibrary()];
  await one.database.run(sql`INSERT INTO Book (id) VALUES ('a')`);
  expect(await other.books.fetchCount()).toBe(0);
  await one.database.close();
  expect(await (await openLibrary()).books.fetchCount()).toBe(0);
});

test.each([
  {part: 'header', code: 26},
  {part: 'rows', code: 11},
] as const)('damage in the $part has the code $code, a duplicate id another', async ({part, code}) => {
  const {database} = await openLibrary(`${part}.db`);
  await expect(database.run(sql`INSERT INTO Book (id) VALUES ('a'), ('a')`)).rejects.toMatchObject({code: 19});
  await database.close();
  control.spoil(`${part}.db`, part);
  // Opening and fetching are chained, so the error counts whichever of them meets the damage.
  await expect(openLibrary(`${part}.db`).then(({books}) => books.fetch())).rejects.toMatchObject({code});
});
