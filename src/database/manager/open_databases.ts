import {Subject} from 'rxjs';

import type {AppDataOperator} from '@/database/operator/app';
import type {ServerDataOperator} from '@/database/operator/server';
import type {Database} from '@/database/records/database';
import type {Model} from '@/database/records/model';
import {isSameAddress} from '@/utils/url/rewrite';

export type AppDatabase = {database: Database; operator: AppDataOperator};
export type ServerDatabase = {database: Database; operator: ServerDataOperator};
export type PrepareRows = (database: Database) => Model[];

/**
 * Only `DatabaseManager` changes this. Queries look databases up here and cannot import the manager, which itself
 * imports them by way of the operators.
 */
export const openDatabases: {
  appDatabase: AppDatabase | undefined;
  readonly serverDatabases: Map<string, ServerDatabase>;
} = {
  appDatabase: undefined,
  serverDatabases: new Map(),
};

/**
 * Emits when a server's database has been opened. The list of servers does not tell: a repair or a purge replaces the
 * database and leaves the list as it is.
 */
export const serverDatabaseOpened = new Subject<void>();

export function getAppDatabaseAndOperator(): AppDatabase {
  if (!openDatabases.appDatabase) {
    throw new Error('App database not found');
  }
  return openDatabases.appDatabase;
}

export function getServerDatabaseAndOperator(serverUrl: string): ServerDatabase {
  const found = openDatabases.serverDatabases.get(serverUrl);
  if (!found) {
    throw new Error(`${serverUrl} database not found`);
  }
  return found;
}

/** Nothing once the session has ended. */
export function findServerDatabase(serverUrl: string): Database | undefined {
  return openDatabases.serverDatabases.get(serverUrl)?.database;
}

export function getServerUrlForDatabase(database: Database): string | undefined {
  return [...openDatabases.serverDatabases].find(([, open]) => open.database === database)?.[0];
}

/** Finds the open server with this address, whatever its protocol. */
export function searchUrl(url: string): string | undefined {
  return [...openDatabases.serverDatabases.keys()].find((serverUrl) => isSameAddress(serverUrl, url));
}
