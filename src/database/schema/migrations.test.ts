import type {TableSchema} from '@/database/records/columns';
import type {Database} from '@/database/records/database';
import {model, type ModelClass} from '@/database/records/model';
import {type Migration, openDatabase} from '@/database/records/open';
import {sql} from '@/database/records/sql';
import {IN_MEMORY, openDriver} from '@/platform/sqlite';
import {generateId} from '@/utils/ids';

import {appMigrations, appSchema} from './app';
import {serverMigrations} from './migrations';
import {serverSchema} from './server';

type Schema = {version: number; models: readonly ModelClass[]};

/** The present tables, less what the migrations bring. */
function firstTables({models}: Schema, migrations: Migration[]): TableSchema[] {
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

test.each([
  {name: 'app', schema: appSchema, migrations: appMigrations},
  {name: 'server', schema: serverSchema, migrations: serverMigrations},
])(
  'from every earlier version, the $name migrations lead to the layout of a new database',
  async ({name, schema, migrations}) => {
    const expected = await layoutOf(
      await openDatabase({name, generateId, driver: await openDriver(IN_MEMORY), ...schema}),
    );
    for (let version = 1; version < schema.version; version++) {
      const options = {name, generateId, driver: await openDriver(IN_MEMORY)};
      await openDatabase({
        ...options,
        version: 1,
        models: firstTables(schema, migrations).map((table) => model(table)),
      });
      await openDatabase({...options, version, models: [], migrations});
      expect(await layoutOf(await openDatabase({...options, ...schema, migrations}))).toEqual(expected);
    }
  },
);
