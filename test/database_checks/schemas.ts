/*
 * Checks the layouts and tables of the app's and the server's schemas on databases that the caller
 * supplies through a driver. The first check builds the present layout in an empty database,
 * replays each stored former layout into another, opens it so that it is migrated, and compares
 * the two. The second writes a row for each model through one database object and reads it back
 * through another. Both open databases with an id generator that returns one constant text, on
 * which the links between the rows rest.
 */
import {existsSync, readdirSync, readFileSync, writeFileSync} from 'node:fs';
import {join} from 'node:path';

import type {Column, TableSchema} from '@/database/records/columns';
import {has} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import type {ModelClass} from '@/database/records/model';
import {type Migration, openDatabase} from '@/database/records/open';
import {sql} from '@/database/records/sql';
import {appMigrations, appSchema} from '@/database/schema/app';
import {serverMigrations} from '@/database/schema/migrations';
import {serverSchema} from '@/database/schema/server';
import type {Driver} from '@/platform/sqlite';

type Schema = {name: string; version: number; models: readonly ModelClass[]; migrations: Migration[]};

export const SCHEMAS: Schema[] = [
  {name: 'app', ...appSchema, migrations: appMigrations},
  {name: 'server', ...serverSchema, migrations: serverMigrations},
];

/**
 * The path is relative, so the checks have to run from the root of the repository.
 */
const VERSIONS = 'test/database_checks/versions';

/** Every id and every text is the same, so that each row is linked to those of all other tables. */
const TEXT = `it's 100% "đúng"`;
/**
 * Looked up by a column's type. The text holds both kinds of quotes, a percent sign and letters
 * beyond ASCII, so a value that is not bound or escaped properly would come back changed.
 */
const SAMPLES = {string: TEXT, number: 1_700_000_000_000, boolean: true, json: [TEXT]};

const generateId = () => TEXT;

/**
 * Migrates a database of every former version, and checks that its layout is that of a new one. `versions/` holds the
 * former layouts, so a change of the models that forgets the databases on people's devices fails here.
 */
export async function checkMigrations(schema: Schema, openEmpty: () => Promise<Driver>): Promise<void> {
  const {name: schemaName, version: present} = schema;
  const open = (driver: Driver) => openDatabase({...schema, generateId, driver});
  const fresh = await open(await openEmpty());
  const expected = await layoutOf(fresh);
  // Rows without SQL, such as automatic indexes, fall out, because a comparison with NULL is not
  // true. In descending order "table" precedes "index", so the file can be replayed from top to
  // bottom.
  const statements = await fresh.select(sql`SELECT sql FROM sqlite_schema WHERE sql <> '' ORDER BY type DESC, name`);
  await fresh.close();

  for (const {version, file} of versionsOf(schemaName)) {
    const driver = await openEmpty();
    const made = readFileSync(file, 'utf8').trim().split('\n');
    await driver.write([...made, `PRAGMA user_version = ${version}`].map((text) => ({text, args: []})));
    const migrated = await open(driver);
    const layout = await layoutOf(migrated);
    await migrated.close();
    // A column that only the models know is lacking, and one that only the old database has is
    // surplus. A column whose type differs is in both lists.
    const lacking = expected.filter((part) => !layout.includes(part));
    const surplus = layout.filter((part) => !expected.includes(part));
    if (lacking.length + surplus.length > 0) {
      throw new Error(`Who has a database of ${schemaName} version ${version} would be left with one that
  lacks: ${lacking.join(', ') || 'nothing'}
  has too much: ${surplus.join(', ') || 'nothing'}
Raise \`version\` in src/database/schema/${schemaName}.ts, and add a migration with the change: see "Migrations" in docs/records.md.
Only if nobody but you has used version ${version}: mend its own migration, and delete ${file}.`);
    }
  }

  // The first run with a new version writes its file and fails on purpose. The next run finds the
  // file, and the loop above then covers this version too.
  const file = fileOf(schemaName, present);
  if (!existsSync(file)) {
    writeFileSync(file, `${statements.join('\n')}\n`);
    throw new Error(
      `${file} now tells how version ${present} is laid out. Commit it with your change, and run this again.`,
    );
  }
}

/** Checks that every table stores a row, tells its observers, returns the row, and finds it by each association. */
export async function checkTables(schema: Schema, driver: Driver): Promise<void> {
  const open = () => openDatabase({...schema, generateId, driver});
  const writer = await open();
  const told = new Set<string>();
  const rows = schema.models.map(({schema: {name, columns}}) => {
    const table = writer.table(name);
    // Subscribed before the write, or the news would be missed. An empty first result does not
    // count, and the set counts a table once however often it tells.
    table.observe().subscribe((records) => records.length > 0 && told.add(name));
    return table.prepareCreate((row) =>
      Object.assign(
        row,
        valuesFor(columns, ({type}) => SAMPLES[type]),
      ),
    );
  });
  await writer.write(rows);
  expect(told.size).toBe(schema.models.length);

  // Another database object, which has no rows in memory.
  const reader = await open();
  for (const {
    schema: {name, columns},
    associations,
  } of schema.models) {
    const table = reader.table(name);
    // The sample goes through the column's own encoding and back, so the row is compared with what
    // the column can keep.
    expect(await table.find(TEXT)).toMatchObject(
      valuesFor(columns, (column) => column.decode(column.encode(SAMPLES[column.type]))),
    );
    for (const other of Object.keys(associations)) {
      const linked = await table.where(has(reader.table(other))).fetchIds();
      // The two names are on both sides only so that a failure tells which association is broken.
      expect({name, other, linked}).toEqual({name, other, linked: [TEXT]});
    }
  }
  await reader.close();
}

function valuesFor(columns: TableSchema['columns'], valueOf: (column: Column) => unknown) {
  return Object.fromEntries(Object.entries(columns).map(([property, column]) => [property, valueOf(column)]));
}

/** The newest comes first, since its migration is the one that was probably forgotten. */
function versionsOf(schemaName: string) {
  // From "app_12.sql" the slice leaves "12.sql", which parses to 12. Sorting by number puts 12
  // before 9, which sorting by text would not.
  return readdirSync(VERSIONS)
    .filter((file) => file.startsWith(`${schemaName}_`))
    .map((file) => ({file: join(VERSIONS, file), version: parseInt(file.slice(schemaName.length + 1), 10)}))
    .sort((one, other) => other.version - one.version);
}

function fileOf(schemaName: string, version: number) {
  return join(VERSIONS, `${schemaName}_${version}.sql`);
}

function layoutOf(database: Database) {
  // A column becomes "table column type", and the second part adds the bare names of tables and
  // indexes. Sorting makes the order of columns irrelevant, so one that a migration appends still
  // matches.
  return database.select(sql`
    SELECT own.name || ' ' || info.name || ' ' || info.type FROM sqlite_schema AS own, pragma_table_info(own.name) AS info
    UNION SELECT name FROM sqlite_schema ORDER BY 1`);
}
