import type {Column, TableSchema} from '@/database/records/columns';
import {has} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import {model, type ModelClass} from '@/database/records/model';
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

/** Every id and every text is this one, so each row is linked to that of any other table. */
const TEXT = `it's 100% "đúng"`;
const SAMPLES = {string: TEXT, number: 1_700_000_000_000, boolean: true, json: [TEXT]};

const generateId = () => TEXT;

/** From every earlier version, the migrations lead to the layout of a new database. */
export async function checkMigrations(schema: Schema, openEmpty: () => Promise<Driver>): Promise<void> {
  const fresh = await openDatabase({...schema, generateId, driver: await openEmpty()});
  const expected = await layoutOf(fresh);
  await fresh.close();
  for (let version = 1; version < schema.version; version++) {
    const options = {...schema, generateId, driver: await openEmpty()};
    await openDatabase({...options, version: 1, models: firstTables(schema).map((table) => model(table))});
    await openDatabase({...options, version, models: []});
    const migrated = await openDatabase(options);
    expect(await layoutOf(migrated)).toEqual(expected);
    await migrated.close();
  }
}

/** Every table takes a row, tells its observers, gives the row back, and finds it by each of its associations. */
export async function checkTables(schema: Schema, driver: Driver): Promise<void> {
  const open = () => openDatabase({...schema, generateId, driver});
  const writer = await open();
  const told = new Set<string>();
  const rows = schema.models.map(({schema: {name, columns}}) => {
    const table = writer.table(name);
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

  // Another one, which has no row in its memory.
  const reader = await open();
  for (const {
    schema: {name, columns},
    associations,
  } of schema.models) {
    const table = reader.table(name);
    expect(await table.find(TEXT)).toMatchObject(
      valuesFor(columns, (column) => column.decode(column.encode(SAMPLES[column.type]))),
    );
    for (const other of Object.keys(associations)) {
      const linked = await table.where(has(reader.table(other))).fetchIds();
      expect({name, other, linked}).toEqual({name, other, linked: [TEXT]});
    }
  }
  await reader.close();
}

function valuesFor(columns: TableSchema['columns'], valueOf: (column: Column) => unknown) {
  return Object.fromEntries(Object.entries(columns).map(([property, column]) => [property, valueOf(column)]));
}

/** The present tables, less what the migrations bring. */
function firstTables({models, migrations}: Schema): TableSchema[] {
  const later = migrations.flatMap(({steps}) => steps);
  const isCreatedLater = (table: string) =>
    later.some((step) => 'createTable' in step && step.createTable.name === table);
  const isAddedLater = (table: string, column: string) =>
    later.some((step) => 'addColumns' in step && step.addColumns.table === table && column in step.addColumns.columns);
  return models
    .filter(({schema}) => !isCreatedLater(schema.name))
    .map(({schema: {name, columns}}) => ({
      name,
      columns: Object.fromEntries(Object.entries(columns).filter(([column]) => !isAddedLater(name, column))),
      indexes: [],
    }));
}

function layoutOf(database: Database) {
  return database.select(sql`
    SELECT own.name || ' ' || info.name || ' ' || info.type FROM sqlite_schema AS own, pragma_table_info(own.name) AS info
    UNION SELECT name FROM sqlite_schema ORDER BY 1`);
}
