import {listenTo} from '@test/listening';
import {storeRows} from '@test/server_database';

import {QX_TABLES} from '@/constants/database';
import {Events} from '@/constants/events';
import {getPreauthSecret, setServerCredentials} from '@/database/credentials';
import {getActiveServer, getActiveServerUrl, getAllServers, getServer} from '@/database/queries/servers';
import {integer, sql} from '@/database/records/sql';
import {serverSchema} from '@/database/schema/server';
import {files} from '@/platform/files';
import {openDriver} from '@/platform/sqlite';
import {control as sqlite} from '@/platform/sqlite/driver.sim';
import {getPickedFilesFolder} from '@/utils/file/cache';
import {urlSafeBase64Encode} from '@/utils/ids';

import {APP_STEM, getDatabaseFilePath, serverDatabasePath} from './files';
import {DatabaseManager} from './index';
import {
  getAppDatabaseAndOperator,
  getServerDatabaseAndOperator,
  getServerUrlForDatabase,
  openDatabases,
  searchUrl,
} from './open_databases';
import {attemptServerDatabaseRecovery} from './slots';

const ONE = 'https://one.example';
const OTHER = 'https://other.example';

const posts = (serverUrl = ONE) => getServerDatabaseAndOperator(serverUrl).database.table(QX_TABLES.SERVER.POST);

/** Signs in and stores one post. */
async function signIn(serverUrl = ONE, displayName?: string) {
  await DatabaseManager.createServerDatabase({
    config: {dbName: serverUrl, serverUrl, identifier: `id of ${serverUrl}`, displayName},
  });
  await storeRows(posts(serverUrl), {message: 'hello'});
  await DatabaseManager.setActiveServerDatabase(serverUrl);
}

/** Closes all databases, so that only their files are left, as when the process ends. */
async function quit() {
  for (const open of [openDatabases.appDatabase, ...openDatabases.serverDatabases.values()]) {
    await open?.database.close();
  }
  openDatabases.appDatabase = undefined;
  openDatabases.serverDatabases.clear();
}

beforeEach(() => DatabaseManager.init([]));
afterEach(async () => {
  jest.restoreAllMocks();
  await quit();
  sqlite.reset();
});

test('a server keeps its data, name and identifier over a restart', async () => {
  await signIn(ONE, 'Work');
  await quit();
  expect(() => getAppDatabaseAndOperator()).toThrow('App database not found');
  expect(() => posts()).toThrow(`${ONE} database not found`);
  await DatabaseManager.init([ONE]);

  expect(await posts().fetchCount()).toBe(1);
  expect(await getActiveServer()).toMatchObject({url: ONE, displayName: 'Work', identifier: `id of ${ONE}`});
  expect(searchUrl('One.example')).toBe(ONE);
});

test('two openings at once give one database and one row', async () => {
  const [one, again] = await Promise.all([
    DatabaseManager.initServerDatabase(ONE),
    DatabaseManager.initServerDatabase(ONE),
  ]);
  expect(one && one === again).toBe(true);
  expect(await getAllServers()).toHaveLength(1);
});

test('the server chosen last is the active one, even when the clock was set back or the device is full', async () => {
  expect(await getActiveServerUrl()).toBe('');
  await signIn(ONE);
  await signIn(OTHER);
  const listener = listenTo(Events.ACTIVE_SERVER_CHANGED);
  jest.spyOn(Date, 'now').mockReturnValue(1000);
  await DatabaseManager.setActiveServerDatabase(ONE, {forceSwitch: true});
  await DatabaseManager.setActiveServerDatabase('https://unknown.example');

  expect(await getActiveServerUrl()).toBe(ONE);
  expect(listener.mock.calls).toEqual([[{serverUrl: ONE, options: {forceSwitch: true}}]]);

  sqlite.setFull(true);
  await DatabaseManager.setActiveServerDatabase(OTHER);
  sqlite.setFull(false);
  expect(await getActiveServerUrl()).toBe(OTHER);
});

describe.each([
  {mode: 'in a file', flag: '', canDelete: true},
  {mode: 'in a file that cannot be deleted', flag: '', canDelete: false},
  {mode: 'in memory', flag: 'zero-persistence', canDelete: true},
] as const)('a database $mode', ({flag, canDelete}) => {
  test.each(['wipeServerData', 'deleteServerDatabase', 'destroyServerDatabase'] as const)(
    'leaves no row behind after %s',
    async (erase) => {
      await signIn(OTHER);
      await signIn();
      await DatabaseManager.updatePersistenceFlag(ONE, flag);
      await quit();
      await DatabaseManager.init([ONE, OTHER]);
      await signIn();
      await files.writeText(`${getPickedFilesFolder(ONE)}/report.txt`, 'secret');
      const old = posts();
      if (!canDelete) {
        sqlite.refuseDeletions();
      }

      await DatabaseManager[erase](ONE);
      await DatabaseManager.initServerDatabase(ONE);

      expect([await posts().fetchCount(), await posts(OTHER).fetchCount()]).toEqual([0, 1]);
      expect(files.exists(getPickedFilesFolder(ONE))).toBe(false);
      await expect(old.fetch()).rejects.toThrow('closed');
    },
  );
});

test('a wipe that leaves the rows on the disk fails', async () => {
  await signIn();
  sqlite.refuseDeletions();
  sqlite.failNextWrite();
  await expect(DatabaseManager.wipeServerData(ONE)).rejects.toMatchObject({code: 13});
});

test('a signed-out server stays listed, and is known again at a sign-in in another mode', async () => {
  await signIn(ONE, 'Work');
  await DatabaseManager.deleteServerDatabase(ONE);
  expect(await getServer(ONE)).toMatchObject({displayName: 'Work', identifier: '', lastActiveAt: 0});

  await DatabaseManager.updatePersistenceFlag(ONE, 'zero-persistence');
  await signIn(ONE, 'Office');
  expect(await getServer(ONE)).toMatchObject({displayName: 'Office', identifier: `id of ${ONE}`, dbPath: ''});
  expect(sqlite.exists(serverDatabasePath(ONE))).toBe(false);
});

test('a full device, which cannot note the end of a session, deletes its data all the same', async () => {
  await signIn();
  sqlite.setFull(true);
  await expect(DatabaseManager.deleteServerDatabase(ONE)).rejects.toMatchObject({code: 13});
  expect(sqlite.exists(serverDatabasePath(ONE))).toBe(false);
});

test('a removed server loses its row and its secret', async () => {
  await signIn();
  await setServerCredentials(ONE, 'token', 'secret');
  await DatabaseManager.destroyServerDatabase(ONE);
  expect([await getServer(ONE), await getPreauthSecret(ONE)]).toEqual([undefined, undefined]);
});

describe('damage', () => {
  async function restartWithDamage(path: string, part: 'header' | 'rows') {
    await signIn();
    await quit();
    sqlite.spoil(path, part);
    await DatabaseManager.init([ONE]);
  }

  test('a server database that does not open goes to the repair, which can wipe it', async () => {
    const recover = jest.fn(async (serverUrl: string) => {
      await DatabaseManager.wipeServerData(serverUrl);
      return true;
    });
    attemptServerDatabaseRecovery.fill(recover);
    await restartWithDamage(serverDatabasePath(ONE), 'header');
    expect(recover.mock.calls).toEqual([
      [ONE, expect.objectContaining({code: 26}), 'createServerDatabase', {resync: false}],
    ]);
    expect(await posts().fetchCount()).toBe(0);
  });

  test('a read or write that meets damage reports it, and no other failure does', async () => {
    await signIn();
    const reported: unknown[] = [];
    listenTo(Events.DATABASE_CORRUPTION_DETECTED, ({database, source}) => {
      reported.push([getServerUrlForDatabase(database), source]);
    });
    for (const code of [11, 13]) {
      sqlite.failNextWrite(code);
      await expect(storeRows(posts(), {message: 'again'})).rejects.toMatchObject({code});
    }
    await expect(
      posts()
        .where(sql`nonsense`)
        .fetch(),
    ).rejects.toMatchObject({code: 1});
    await restartWithDamage(serverDatabasePath(ONE), 'rows');
    await expect(posts().fetch()).rejects.toMatchObject({code: 11});
    expect(reported).toEqual([
      [ONE, 'write'],
      [ONE, 'read'],
    ]);
  });

  test.each(['header', 'rows'] as const)('the app database is made anew (%s)', async (part) => {
    await restartWithDamage(getDatabaseFilePath(APP_STEM), part);
    await signIn(OTHER);
    expect(await getActiveServerUrl()).toBe(OTHER);
  });
});

test.each([
  {name: 'of a newer version of the app', version: serverSchema.version + 1},
  {name: 'whose migration fails', version: serverSchema.version - 1},
])('a database $name stops the start, and keeps its data for a version that can read it', async ({version}) => {
  const pretend = async (stored: number) => {
    await quit();
    const driver = await openDriver(serverDatabasePath(ONE));
    await driver.write([sql`PRAGMA user_version = ${integer(stored)}`]);
    await driver.close();
  };
  attemptServerDatabaseRecovery.fill(async () => false);
  await signIn();
  await pretend(version);
  await expect(DatabaseManager.init([ONE])).rejects.toThrow();
  await pretend(serverSchema.version);
  await DatabaseManager.init([ONE]);
  expect(await posts().fetchCount()).toBe(1);
});

test('a database moves to a free name only, and a reset deletes all', async () => {
  await signIn(ONE);
  await signIn(OTHER);
  await DatabaseManager.renameDatabase('missing', 'spare');
  await DatabaseManager.renameDatabase(urlSafeBase64Encode(ONE), urlSafeBase64Encode(OTHER));
  await DatabaseManager.renameDatabase(urlSafeBase64Encode(ONE), 'spare');
  expect(sqlite.exists(serverDatabasePath(ONE))).toBe(false);
  await DatabaseManager.renameDatabase('spare', urlSafeBase64Encode(ONE));
  await DatabaseManager.initServerDatabase(ONE);
  expect(await posts().fetchCount()).toBe(1);

  expect(await DatabaseManager.factoryReset()).toBe(true);
  const stems = [APP_STEM, 'missing', 'spare', urlSafeBase64Encode(ONE), urlSafeBase64Encode(OTHER)];
  expect(stems.map(getDatabaseFilePath).filter(sqlite.exists)).toEqual([]);
});
