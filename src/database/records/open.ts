import type {Column, Columns, TableSchema} from './columns';
import {Database, type DatabaseOptions} from './database';
import {integer, joinSql, name, sql, type Sql, storedName} from './sql';

/** A step lists the columns of its own time. With the present ones, a later step would add a column that exists. */
export type MigrationStep = {createTable: TableSchema} | {addColumns: {table: string; columns: Columns}} | {sql: Sql};

/** Leads from the previous version to this one. */
export type Migration = {version: number; steps: readonly MigrationStep[]};

export type MigrationCallbacks = {onStart(): void; onSuccess(): void; onError(error: unknown): void};

/** The data is whole, and this version of the app is too old to read it. */
export class NewerDataError extends Error {}

type Options = DatabaseOptions & {
  version: number;
  migrations?: readonly Migration[];
  callbacks?: MigrationCallbacks;
};

/**
 * Creates or migrates the tables in one transaction. If that fails, the data is as before and the driver stays open.
 */
export async function openDatabase(options: Options): Promise<Database> {
  const {driver, models, version} = options;
  const found = Number(await driver.read(sql`SELECT user_version FROM pragma_user_version`));
  if (found === 0) {
    await driver.write([...models.map(({schema}) => createTable(schema)), ...finish(options)]);
  } else if (found > version) {
    throw new NewerDataError(`The database has version ${found}, and this app knows ${version}`);
  } else if (found < version) {
    await migrate(found, options);
  }
  return new Database(options);
}

async function migrate(found: number, options: Options) {
  const {driver, callbacks} = options;
  callbacks?.onStart();
  try {
    await driver.write([...stepsSince(found, options).flatMap(statementsOf), ...finish(options)]);
  } catch (error) {
    callbacks?.onError(error);
    throw error;
  }
  callbacks?.onSuccess();
}

function stepsSince(found: number, {version, migrations = []}: Options): MigrationStep[] {
  const needed = migrations.filter((migration) => migration.version > found && migration.version <= version);
  if (needed.length !== version - found) {
    throw new Error(`No migration leads from version ${found} to ${version}`);
  }
  return needed.sort((one, other) => one.version - other.version).flatMap(({steps}) => steps);
}

function statementsOf(step: MigrationStep): Sql[] {
  if ('createTable' in step) {
    return [createTable(step.createTable)];
  }
  if ('addColumns' in step) {
    const {table, columns} = step.addColumns;
    return definitionsOf(columns).map((definition) => sql`ALTER TABLE ${name(table)} ADD COLUMN ${definition}`);
  }
  return [step.sql];
}

function createTable({name: table, columns}: TableSchema): Sql {
  return sql`CREATE TABLE ${name(table)} (${joinSql([sql`id TEXT PRIMARY KEY`, ...definitionsOf(columns)], ', ')})`;
}

/** No column is NOT NULL: it may become optional one day, and the tables that exist by then would refuse null. */
function definitionsOf(columns: Columns): Sql[] {
  return Object.entries(columns).map(([property, column]) => sql`${name(property)} ${typeOf(column)}`);
}

function typeOf({type, isOptional}: Column): Sql {
  if (type === 'string' || type === 'json') {
    return isOptional ? sql`TEXT` : sql`TEXT DEFAULT ''`;
  }
  return isOptional ? sql`NUMERIC` : sql`NUMERIC DEFAULT 0`;
}

function finish({models, version}: Options): Sql[] {
  return [...models.flatMap(({schema}) => createIndexes(schema)), sql`PRAGMA user_version = ${integer(version)}`];
}

function createIndexes({name: table, indexes}: TableSchema): Sql[] {
  return indexes.map((properties) => {
    const index = name([table, ...properties.map(storedName)].join('_'));
    return sql`CREATE INDEX IF NOT EXISTS ${index} ON ${name(table)} (${joinSql(properties.map(name), ', ')})`;
  });
}
