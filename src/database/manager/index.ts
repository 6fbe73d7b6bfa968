import {removePreauthSecret} from '@/database/credentials';
import {AppDataOperator} from '@/database/operator/app';
import {ServerDataOperator} from '@/database/operator/server';
import {getConfigValue} from '@/database/queries/config';
import {getAllServers, getServer} from '@/database/queries/servers';
import type {Database} from '@/database/records/database';
import {files} from '@/platform/files';
import {appInfo} from '@/platform/runtime';
import {IN_MEMORY} from '@/platform/sqlite';
import {deleteFile, getPickedFilesFolder} from '@/utils/file/cache';
import {urlSafeBase64Encode} from '@/utils/ids';
import {oneByOne} from '@/utils/in_order';
import {logDebug, logError, logWarning} from '@/utils/log';

import {
  APP_STEM,
  copyDatabase,
  databaseDirectory,
  eraseDatabase,
  getDatabaseFilePath,
  serverDatabasePath,
} from './files';
import {recordInstalledVersion} from './installed_version';
import {
  type AppDatabase,
  getServerDatabaseAndOperator,
  openDatabases,
  type PrepareRows,
  type ServerDatabase,
  serverDatabaseOpened,
} from './open_databases';
import {openAppDatabase, openServerDatabase} from './opening';
import {
  activateOpenServer,
  addServerToAppDatabase,
  setActiveServerDatabase,
  updatePersistenceFlag,
  updateServerDisplayName,
  updateServerIdentifier,
} from './server_rows';
import {attemptServerDatabaseRecovery} from './slots';

type ServerDatabaseConfig = {
  /** Serves as the display name if there is none. */
  dbName: string;
  displayName?: string;
  identifier?: string;
  /** The rows with which a new database takes the place of another. The files of the drafts among them are kept. */
  prepareFirstRows?: PrepareRows;
  serverUrl: string;
};

/**
 * Makes, opens and deletes the app's database and one for each server that is signed in, and changes the list of
 * servers. An open database is found through `open_databases.ts`, the list is read through `queries/servers.ts`.
 */
class DatabaseManagerSingleton {
  readonly activateOpenServer = activateOpenServer;
  readonly setActiveServerDatabase = setActiveServerDatabase;
  readonly updatePersistenceFlag = updatePersistenceFlag;
  readonly updateServerDisplayName = updateServerDisplayName;
  readonly updateServerIdentifier = updateServerIdentifier;

  /** Files are opened and deleted one after the other: none is opened twice, or while it is being deleted. */
  private readonly inTurn = oneByOne();

  async init(serverUrls: readonly string[]): Promise<void> {
    logDebug('DatabaseManager: Initializing');
    await this.initAppDatabase();
    await this.initServerDatabases(serverUrls);
  }

  initAppDatabase(): Promise<AppDatabase> {
    return this.inTurn(async () => (openDatabases.appDatabase ??= await createAppDatabase()));
  }

  /** Opens the databases of these servers. One that cannot be opened stays closed. Throws when none can be. */
  async initServerDatabases(serverUrls: readonly string[]): Promise<void> {
    const failures: unknown[] = [];
    for (const serverUrl of serverUrls) {
      await this.initServerDatabase(serverUrl).catch((error: unknown) => failures.push(error));
    }
    if (failures.length > 0 && failures.length === serverUrls.length) {
      throw failures[0];
    }
    const {version = '', build = ''} = appInfo;
    await recordInstalledVersion(version, build);
  }

  initServerDatabase(serverUrl: string): Promise<ServerDatabase> {
    return this.createServerDatabase({config: {dbName: serverUrl, serverUrl}});
  }

  /**
   * Opens the server's database, unless it is open, and lists the server. A damaged database is replaced by an empty
   * one. One that fails to open for another reason keeps its data for a version that can read it, and this throws.
   */
  async createServerDatabase({config}: {config: ServerDatabaseConfig}): Promise<ServerDatabase> {
    const {serverUrl} = config;
    try {
      return await this.inTurn(() => this.open(config));
    } catch (error) {
      logError('Error initializing database', error);
      if (await attemptServerDatabaseRecovery(serverUrl, error, 'createServerDatabase', {resync: false})) {
        return getServerDatabaseAndOperator(serverUrl);
      }
      throw error;
    }
  }

  /**
   * Replaces the server's database by an empty one, or by one that begins with the given rows. Throws when old rows are
   * left, or there is no new database.
   */
  async wipeServerData(serverUrl: string, prepareFirstRows?: PrepareRows): Promise<void> {
    if (!(await getServer(serverUrl))) {
      return;
    }
    await this.inTurn(() => eraseServer(serverUrl, {keepsPicked: prepareFirstRows !== undefined}));
    await this.createServerDatabase({config: {dbName: serverUrl, prepareFirstRows, serverUrl}});
  }

  /** The server stays listed, as signed out. */
  async deleteServerDatabase(serverUrl: string): Promise<void> {
    await this.deleteServerDatabaseFiles(serverUrl).catch(logLeftBehind);
    const server = await getServer(serverUrl);
    await server?.update((row) => {
      row.lastActiveAt = 0;
      row.identifier = '';
    });
  }

  async destroyServerDatabase(serverUrl: string): Promise<void> {
    await this.deleteServerDatabaseFiles(serverUrl).catch(logLeftBehind);
    const server = await getServer(serverUrl);
    await server?.destroyPermanently();
    await removePreauthSecret(serverUrl);
  }

  /**
   * Closes and deletes the database, and the files that were picked for its drafts. A full device can write again only
   * after this, so other changes at the end of a session come later.
   */
  deleteServerDatabaseFiles(serverUrl: string): Promise<void> {
    return this.inTurn(() => eraseServer(serverUrl));
  }

  /** Moves a database to a free name, closing it if it is open. It is copied, since a browser cannot move one. */
  renameDatabase(oldStem: string, newStem: string): Promise<void> {
    return this.inTurn(async () => {
      const path = getDatabaseFilePath(oldStem);
      const [serverUrl, open] =
        [...openDatabases.serverDatabases].find(([url]) => serverDatabasePath(url) === path) ?? [];
      if (await copyDatabase(path, getDatabaseFilePath(newStem), open?.database)) {
        await (serverUrl === undefined ? eraseDatabase(path) : eraseServer(serverUrl));
      }
    });
  }

  /** Closes and deletes every database, and answers whether all are gone. */
  factoryReset(): Promise<boolean> {
    return this.inTurn(async () => {
      const listed = (await getAllServers()).map(({url}) => url);
      for (const serverUrl of new Set([...listed, ...openDatabases.serverDatabases.keys()])) {
        await eraseServer(serverUrl);
      }
      const app = openDatabases.appDatabase;
      openDatabases.appDatabase = undefined;
      await app?.database.close();
      await eraseDatabase(getDatabaseFilePath(APP_STEM));
      files.remove(databaseDirectory);
      return true;
    }).catch((error: unknown) => {
      logLeftBehind(error);
      return false;
    });
  }

  private async open({serverUrl, dbName, displayName, identifier, prepareFirstRows}: ServerDatabaseConfig) {
    const isInMemory = (await getServer(serverUrl))?.persistenceFlag === 'zero-persistence';
    const path = serverDatabasePath(serverUrl);
    const alreadyOpen = openDatabases.serverDatabases.get(serverUrl);
    // The server is listed before its file is opened, because the repair of a damaged file wipes only a listed server.
    await addServerToAppDatabase({
      databaseFilePath: isInMemory ? '' : path,
      displayName: displayName || dbName,
      identifier,
      serverUrl,
    });
    if (alreadyOpen) {
      return alreadyOpen;
    }
    if (isInMemory) {
      await eraseServer(serverUrl, {keepsPicked: prepareFirstRows !== undefined}).catch(logLeftBehind);
    }
    const stem = urlSafeBase64Encode(serverUrl);
    const database = await openServerDatabase(stem, isInMemory ? IN_MEMORY : path, prepareFirstRows);
    const opened = {database, operator: new ServerDataOperator(database)};
    openDatabases.serverDatabases.set(serverUrl, opened);
    await relist(serverUrl, database);
    serverDatabaseOpened.next();
    return opened;
  }
}

export const DatabaseManager = new DatabaseManagerSingleton();

async function createAppDatabase(): Promise<AppDatabase> {
  const database = await openAppDatabase();
  return {database, operator: new AppDataOperator(database)};
}

/**
 * Having credentials is enough for a server to be opened. If the app's own database was lost and made anew, the
 * server's row in it is blank, and is filled here from the server's database.
 */
async function relist(serverUrl: string, database: Database) {
  if ((await getServer(serverUrl))?.identifier === '') {
    const [identifier, name] = [
      await getConfigValue(database, 'DiagnosticId'),
      await getConfigValue(database, 'SiteName'),
    ];
    // Without a stored identifier, the address serves until the server's settings are fetched again.
    await updateServerIdentifier(serverUrl, identifier || serverUrl, name);
    await setActiveServerDatabase(serverUrl);
  }
}

async function eraseServer(serverUrl: string, {keepsPicked = false} = {}) {
  const open = openDatabases.serverDatabases.get(serverUrl);
  openDatabases.serverDatabases.delete(serverUrl);
  await open?.database.close().catch((error: unknown) => logWarning('A database did not close cleanly', error));
  if (!keepsPicked) {
    deleteFile(getPickedFilesFolder(serverUrl));
  }
  await eraseDatabase(serverDatabasePath(serverUrl));
}

function logLeftBehind(error: unknown) {
  logError('A database could not be erased', error);
}
