import {eventually} from '@test/eventually';
import {listenTo} from '@test/listening';
import {signedInServer} from '@test/signed_in_server';

import {updateDraftMessage} from '@/actions/local/draft';
import {storeLastViewedChannelIdAndServer} from '@/actions/local/global';
import {handleReconnect} from '@/actions/remote/sync/reconnect';
import {Events} from '@/constants/events';
import {DatabaseManager} from '@/database/manager';
import {getServerDatabaseAndOperator, openDatabases} from '@/database/manager/open_databases';
import {getDraft} from '@/database/queries/draft';
import {getActiveServerUrl, getServer} from '@/database/queries/servers';
import {getCurrentChannelId, getCurrentUserId} from '@/database/queries/system';
import {SqliteError} from '@/platform/sqlite';
import {testDevice} from '@/platform/testing';

import {attemptServerDatabaseRecovery, restoreServerAfterDatabaseWipe} from './database_recovery';
import {EphemeralModeManager} from './ephemeral_mode';
import {watchForFreeze} from './launch/reopening';
import {SessionManager} from './session';

const DAMAGE = new SqliteError(11, 'database disk image is malformed');

const channelsOf = (serverUrl: string) =>
  getServerDatabaseAndOperator(serverUrl).database.table('MyChannel').fetchCount();

afterEach(() => EphemeralModeManager.cleanup());

test('a damaged database is replaced and filled again, once, and keeps what is unsent', async () => {
  const {serverUrl, database} = await signedInServer();
  await updateDraftMessage(serverUrl, 'channel', '', 'Half a thought');
  const reports = [1, 2].map(() => attemptServerDatabaseRecovery(serverUrl, DAMAGE, 'test'));
  expect(await Promise.all(reports)).toEqual([true, false]);
  expect(getServerDatabaseAndOperator(serverUrl).database).not.toBe(database);
  expect(await channelsOf(serverUrl)).toBe(2);
  expect(await getDraft(getServerDatabaseAndOperator(serverUrl).database, 'channel')).toMatchObject({
    message: 'Half a thought',
  });

  expect(await attemptServerDatabaseRecovery(serverUrl, DAMAGE, 'test')).toBe(false);
  expect(testDevice.logs.lines('error').at(-1)).toContain('recovery loop detected');
});

test.each([new SqliteError(19, 'constraint failed'), new Error('malformed JSON')])(
  '%s wipes nothing',
  async (error) => {
    const {serverUrl, database} = await signedInServer();
    expect(await attemptServerDatabaseRecovery(serverUrl, error, 'test')).toBe(false);
    expect(await database.table('MyChannel').fetchCount()).toBe(2);
  },
);

test('the repair of a server in the background leaves the active one in front', async () => {
  const behind = await signedInServer();
  const inFront = await signedInServer();
  await attemptServerDatabaseRecovery(behind.serverUrl, DAMAGE, 'test');
  expect(await channelsOf(behind.serverUrl)).toBe(2);
  expect(await getActiveServerUrl()).toBe(inFront.serverUrl);
});

test('restoring ends the mark of a wipe, but not zero persistence', async () => {
  const {serverUrl, server} = await signedInServer();
  await DatabaseManager.updatePersistenceFlag(serverUrl, 'wiped');
  expect(await restoreServerAfterDatabaseWipe(serverUrl)).toEqual({});
  expect((await getServer(serverUrl))?.persistenceFlag).toBe('');

  Object.assign(server.state.config, {
    MobileEphemeralModeEnabled: 'true',
    MobileEphemeralModeAutoCacheCleanupDays: '0',
  });
  expect(await restoreServerAfterDatabaseWipe(serverUrl)).toEqual({});
  expect((await getServer(serverUrl))?.persistenceFlag).toBe('zero-persistence');
  expect(await channelsOf(serverUrl)).toBe(2);
});

test('a restored server whose time runs out meanwhile does not open', async () => {
  const {serverUrl, server} = await signedInServer();
  const erasing = server
    .waitForRequest('/users/me/teams')
    .then(() => DatabaseManager.updatePersistenceFlag(serverUrl, 'wiped'));
  // The event builds all screens anew, which leads to the home.
  const shown = listenTo(Events.ACTIVE_SERVER_CHANGED);
  expect(await restoreServerAfterDatabaseWipe(serverUrl)).toHaveProperty('error');
  await erasing;
  expect(shown).not.toHaveBeenCalled();
});

test('the channel that was opening when the damage was found opens again', async () => {
  const {serverUrl} = await signedInServer();
  await storeLastViewedChannelIdAndServer('channel');
  watchForFreeze();
  await attemptServerDatabaseRecovery(serverUrl, DAMAGE, 'test');
  expect(await getCurrentChannelId(getServerDatabaseAndOperator(serverUrl).database)).toBe('channel');
});

test('restoring without a network asks nothing; with an ended session it signs out', async () => {
  const {serverUrl, server} = await signedInServer();
  await DatabaseManager.wipeServerData(serverUrl);
  testDevice.network.set({isConnected: false});
  expect(await restoreServerAfterDatabaseWipe(serverUrl)).toEqual({error: 'no_connection'});
  expect(server.requests).toEqual([]);

  testDevice.network.set({isConnected: true});
  server.endSessions('alice');
  SessionManager.init();
  expect(await restoreServerAfterDatabaseWipe(serverUrl)).toEqual({});
  await eventually(() => expect(openDatabases.serverDatabases.has(serverUrl)).toBe(false));
  SessionManager.cleanup();
});

test('a database that was repaired while offline learns whose it is at the next connection', async () => {
  const {serverUrl} = await signedInServer();
  testDevice.network.set({isConnected: false});
  expect(await attemptServerDatabaseRecovery(serverUrl, DAMAGE, 'test')).toBe(true);

  testDevice.network.set({isConnected: true});
  await handleReconnect(serverUrl);
  expect(await getCurrentUserId(getServerDatabaseAndOperator(serverUrl).database)).toBe('user');
  expect(await channelsOf(serverUrl)).toBe(2);
});
