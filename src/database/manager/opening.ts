import {MIGRATION_EVENTS, QX_TABLES} from '@/constants/database';
import {Events} from '@/constants/events';
import type {Database} from '@/database/records/database';
import {type MigrationCallbacks, openDatabase} from '@/database/records/open';
import {appMigrations, appSchema} from '@/database/schema/app';
import {serverMigrations} from '@/database/schema/migrations';
import {serverSchema} from '@/database/schema/server';
import {events} from '@/platform/events';
import {type Driver, openDriver} from '@/platform/sqlite';
import {isDatabaseCorruptionError, isStorageFull} from '@/utils/database_errors';
import {generateId} from '@/utils/ids';
import {logDebug, logError} from '@/utils/log';

import {APP_STEM, eraseDatabase, getDatabaseFilePath} from './files';
import type {PrepareRows} from './open_databases';

/** Replaces a damaged app database by an empty one. Otherwise nobody could sign in until the app is installed again. */
export async function openAppDatabase(): Promise<Database> {
  const path = getDatabaseFilePath(APP_STEM);
  const open = () =>
    closingOnFailure(path, async (driver) => {
      const database = await openDatabase({
        ...commonOptions(APP_STEM, driver),
        ...appSchema,
        migrations: appMigrations,
      });
      // Damage beyond the first page shows only when that part is read, so these small tables are read whole.
      await Promise.all(Object.values(QX_TABLES.APP).map((table) => database.table(table).fetch()));
      return database;
    });
  try {
    return await open();
  } catch (error) {
    if (!isDatabaseCorruptionError(error)) {
      throw error;
    }
    logError('The app database is damaged and is made anew', error);
    await eraseDatabase(path);
    return open();
  }
}

export function openServerDatabase(stem: string, path: string, prepareFirstRows?: PrepareRows): Promise<Database> {
  return closingOnFailure(path, async (driver) => {
    let database: Database | undefined;
    const watched = watchFailures(driver, (error, source) => {
      if (database && isDatabaseCorruptionError(error)) {
        events.emit(Events.DATABASE_CORRUPTION_DETECTED, {database, error, source});
      } else if (database && isStorageFull(error)) {
        events.emit(Events.STORAGE_FULL, {database, error});
      }
    });
    database = await openDatabase({...commonOptions(stem, watched), ...serverSchema, migrations: serverMigrations});
    if (prepareFirstRows) {
      await database.write(prepareFirstRows(database));
    }
    return database;
  });
}

/** These callbacks start no recovery: after a failed migration the opening fails too, and that starts it. */
function buildMigrationCallbacks(dbName: string): MigrationCallbacks {
  return {
    onStart() {
      logDebug('DB Migration start', dbName);
      events.emit(MIGRATION_EVENTS.MIGRATION_STARTED, {dbName});
    },
    onSuccess() {
      logDebug('DB Migration success', dbName);
      events.emit(MIGRATION_EVENTS.MIGRATION_SUCCESS, {dbName});
    },
    onError(error) {
      logDebug('DB Migration error', dbName);
      events.emit(MIGRATION_EVENTS.MIGRATION_ERROR, {dbName, error});
    },
  };
}

function commonOptions(name: string, driver: Driver) {
  return {name, driver, generateId, callbacks: buildMigrationCallbacks(name)};
}

async function closingOnFailure(path: string, open: (driver: Driver) => Promise<Database>): Promise<Database> {
  const driver = await openDriver(path);
  try {
    return await open(driver);
  } catch (error) {
    await driver.close();
    throw error;
  }
}

/** Any read or write may be the first to meet a damaged file or a full disk. */
function watchFailures(driver: Driver, onFailure: (error: unknown, source: 'read' | 'write') => void): Driver {
  const watch = <T>(source: 'read' | 'write', work: Promise<T>) =>
    work.catch((error: unknown) => {
      onFailure(error, source);
      throw error;
    });
  return {
    read: (statement) => watch('read', driver.read(statement)),
    write: (statements) => watch('write', driver.write(statements)),
    vacuum: (intoPath) => driver.vacuum(intoPath),
    emptyLog: () => driver.emptyLog(),
    close: () => driver.close(),
  };
}
