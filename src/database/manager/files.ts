import type {Database} from '@/database/records/database';
import {listOf} from '@/database/records/reading';
import {name, sql} from '@/database/records/sql';
import {files} from '@/platform/files';
import {deleteDatabase, type Driver, openDriver} from '@/platform/sqlite';
import {urlSafeBase64Encode} from '@/utils/ids';
import {safeParseJSONStringArray} from '@/utils/json';
import {logWarning} from '@/utils/log';

export const APP_STEM = 'app';

export const databaseDirectory = `${files.documentDir.replace(/\/$/, '')}/databases/`;

export function getDatabaseFilePath(stem: string): string {
  return `${databaseDirectory}${stem}.db`;
}

export function serverDatabasePath(serverUrl: string): string {
  return getDatabaseFilePath(urlSafeBase64Encode(serverUrl));
}

/** Deletes a closed database, or empties it where it cannot be deleted. Throws when its rows are still there. */
export async function eraseDatabase(path: string): Promise<void> {
  try {
    await deleteDatabase(path);
  } catch (error) {
    logWarning('A database could not be deleted and is emptied instead', error);
    await withDriver(path, dropTables);
  }
}

/** Answers whether a copy was made. A missing database is not copied, and an existing file is not replaced. */
export async function copyDatabase(from: string, to: string, open?: Database): Promise<boolean> {
  try {
    if (open) {
      await open.vacuum(to);
      return true;
    }
    const exists = await withDriver(from, async (driver) => (await tablesOf(driver)).length > 0);
    // Opening a missing database to look into it has created an empty file.
    await (exists ? withDriver(from, (driver) => driver.vacuum(to)) : deleteDatabase(from));
    return exists;
  } catch (error) {
    logWarning('A database could not be copied', error);
    return false;
  }
}

async function dropTables(driver: Driver) {
  const drops = (await tablesOf(driver)).map((table) => sql`DROP TABLE ${name(table)}`);
  await driver.write([...drops, sql`PRAGMA user_version = 0`]);
  // Dropped rows can be read in the file until it is compacted.
  await driver.vacuum();
}

async function tablesOf(driver: Driver): Promise<string[]> {
  return safeParseJSONStringArray(await driver.read(listOf(sql`SELECT name FROM sqlite_schema WHERE type = 'table'`)));
}

async function withDriver<T>(path: string, work: (driver: Driver) => Promise<T>): Promise<T> {
  const driver = await openDriver(path);
  try {
    return await work(driver);
  } finally {
    await driver.close();
  }
}
