import {eventually} from '@test/eventually';
import {storeRows} from '@test/server_database';
import {signedInServer} from '@test/signed_in_server';
import {BehaviorSubject} from 'rxjs';

import {addFilesToDraft, updateDraftMessage} from '@/actions/local/draft';
import {changeText, holdText, saveText} from '@/actions/local/draft_text';
import {fetchConfigAndLicense} from '@/actions/remote/config';
import {login} from '@/actions/remote/sign_in';
import {NetworkManager} from '@/client/network_manager';
import {DAY, HOUR, MINUTE} from '@/constants/durations';
import {getServerCredentials} from '@/database/credentials';
import {DatabaseManager} from '@/database/manager';
import {serverDatabasePath} from '@/database/manager/files';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getDraft} from '@/database/queries/draft';
import {getServer} from '@/database/queries/servers';
import {getCurrentChannelId} from '@/database/queries/system';
import {cleanup} from '@/managers/launch/lifecycle';
import type {WebsocketState} from '@/managers/websocket/connection';
import {WebsocketManager} from '@/managers/websocket/manager';
import {files} from '@/platform/files';
import {control as sqlite} from '@/platform/sqlite/driver.sim';
import {testDevice} from '@/platform/testing';
import {keepPickedFiles} from '@/utils/file/picked';
import {urlSafeBase64Encode} from '@/utils/ids';

import {EphemeralModeManager} from '.';

const ZERO_PERSISTENCE = {MobileEphemeralModeEnabled: 'true', MobileEphemeralModeAutoCacheCleanupDays: '0'};

afterEach(() => {
  EphemeralModeManager.cleanup();
  jest.restoreAllMocks();
});

/** The server counts as offline after a minute, and is erased `hours` later. The clock only moves by `pass`. */
async function underTimedPurge(hours: number) {
  const {serverUrl, database, client} = await signedInServer({
    config: {
      MobileEphemeralModeEnabled: 'true',
      MobileEphemeralModeDisconnectionTimeoutSeconds: '60',
      MobileEphemeralModeOfflinePersistenceTimerHours: String(hours),
    },
  });
  const socket = new BehaviorSubject<WebsocketState>('connected');
  jest.spyOn(WebsocketManager, 'observeWebsocketState').mockReturnValue(socket);
  jest.spyOn(WebsocketManager, 'isConnected').mockImplementation(() => socket.value === 'connected');
  jest.useFakeTimers();
  const pass = (ms: number) => jest.advanceTimersByTimeAsync(ms);
  const start = () => EphemeralModeManager.init([{serverUrl}]).then(() => pass(0));
  const isErased = async () =>
    (await getServerDatabaseAndOperator(serverUrl).database.table('Channel').fetchCount()) === 0;
  await start();
  return {serverUrl, database, client, socket, pass, start, isErased};
}

test.each([0, 1.5, 720])('with %p hours allowed, data goes on time and no sooner', async (hours) => {
  const {serverUrl, socket, pass, isErased} = await underTimedPurge(hours);
  socket.next('not_connected');
  await pass(MINUTE + hours * HOUR - 1);
  expect(await isErased()).toBe(false);
  await pass(1);
  expect(await isErased()).toBe(true);
  expect((await getServer(serverUrl))?.persistenceFlag).toBe('wiped');
  expect(await getServerCredentials(serverUrl)).toBeDefined();
});

test('a connection ends the count, and times left from an earlier spell', async () => {
  const {database, socket, pass, start, isErased} = await underTimedPurge(1);
  await storeRows(database.table('System'), {id: 'OFFLINE_SINCE', value: Date.now() - 30 * DAY});
  await start();
  for (let spell = 0; spell < 2; spell++) {
    socket.next('not_connected');
    await pass(HOUR);
    socket.next('connected');
    await pass(HOUR);
  }
  expect(await isErased()).toBe(false);
});

test('without a websocket each answer of the server ends the count, also in the background', async () => {
  const {client, socket, pass, isErased} = await underTimedPurge(1);
  socket.next('not_connected');
  testDevice.appState.set('background');
  for (let time = 0; time < 5; time++) {
    await pass(HOUR / 2);
    await client.getMe();
  }
  testDevice.appState.set('active');
  await pass(HOUR + MINUTE - 1);
  expect(await isErased()).toBe(false);
  await pass(1);
  expect(await isErased()).toBe(true);
});

test('an answer that comes before the first connection begins no count', async () => {
  const {client, socket, pass, start, isErased} = await underTimedPurge(0);
  socket.next('connecting');
  await start();
  await client.getMe();
  await pass(HOUR);
  expect(await isErased()).toBe(false);
});

test('the count goes on while the app is closed', async () => {
  const {socket, pass, start, isErased} = await underTimedPurge(1);
  socket.next('not_connected');
  await pass(1);
  EphemeralModeManager.cleanup();
  await pass(2 * HOUR);
  expect(await isErased()).toBe(false);
  await start();
  expect(await isErased()).toBe(true);
});

test("the count goes on when Android destroys the app's view and keeps the process", async () => {
  const {socket, pass, isErased} = await underTimedPurge(1);
  cleanup();
  socket.next('not_connected');
  await pass(2 * HOUR);
  expect(await isErased()).toBe(true);
});

test('a clock that is set back does not postpone the wipe', async () => {
  const {socket, pass, isErased} = await underTimedPurge(1);
  socket.next('not_connected');
  await pass(MINUTE);
  jest.setSystemTime(Date.now() - DAY);
  for (const minutes of [30, 29]) {
    testDevice.appState.set('background');
    testDevice.appState.set('active');
    await pass(minutes * MINUTE);
  }
  expect(await isErased()).toBe(false);
  await pass(MINUTE);
  expect(await isErased()).toBe(true);
});

test('a socket that closes in the background starts no count', async () => {
  const {socket, pass, isErased} = await underTimedPurge(0);
  testDevice.appState.set('background');
  socket.next('not_connected');
  await pass(DAY);
  expect(await isErased()).toBe(false);
});

test('zero persistence takes the database off the disk, and files go with every leaving', async () => {
  const {serverUrl, server} = await signedInServer({currentChannelId: 'channel'});
  expect(sqlite.exists(serverDatabasePath(serverUrl))).toBe(true);
  Object.assign(server.state.config, ZERO_PERSISTENCE);
  await fetchConfigAndLicense(serverUrl);

  const {database} = getServerDatabaseAndOperator(serverUrl);
  expect(sqlite.exists(serverDatabasePath(serverUrl))).toBe(false);
  expect(await database.table('MyChannel').fetchCount()).toBe(2);
  expect(await getCurrentChannelId(database)).toBe('channel');

  const downloaded = `${files.cacheDir}/${urlSafeBase64Encode(serverUrl)}/Files/report/report.txt`;
  await files.writeText(downloaded, 'secret');
  const shared = `${files.cacheDir}/shared/1/photo.jpg`;
  await files.writeText(shared, 'A photo');
  testDevice.appState.set('background');
  expect(files.exists(downloaded)).toBe(false);
  // What another app shares may be meant for another server.
  expect(files.exists(shared)).toBe(true);
});

test('what is unsent outlasts a change to zero persistence and back, also what is typed meanwhile', async () => {
  const {serverUrl, server} = await signedInServer();
  const uri = `${files.cacheDir}/plan.txt`;
  await files.writeText(uri, 'A plan');
  const [file] = await keepPickedFiles(serverUrl, [{uri}]);
  await addFilesToDraft(serverUrl, 'channel', '', [file]);
  const text = holdText({serverUrl, channelId: 'channel', rootId: ''});
  await text.loading;
  for (const config of [ZERO_PERSISTENCE, {MobileEphemeralModeEnabled: 'false'}]) {
    Object.assign(server.state.config, config);
    changeText(text, () => ({text: 'Half', picks: []}));
    const replace = DatabaseManager.wipeServerData.bind(DatabaseManager);
    jest.spyOn(DatabaseManager, 'wipeServerData').mockImplementationOnce(async (...args) => {
      changeText(text, () => ({text: 'Half a thought', picks: []}));
      await saveText(text);
      await replace(...args);
    });
    await fetchConfigAndLicense(serverUrl);
    const drafts = await getServerDatabaseAndOperator(serverUrl).database.table('Draft').fetch();
    expect(drafts).toMatchObject([{message: 'Half a thought', files: [{localPath: file.localPath}]}]);
    expect(await files.readText(file.localPath ?? '')).toBe('A plan');
  }
});

test('a mode that is changed back at once leaves the device with all that the server has', async () => {
  const {serverUrl, server} = await signedInServer();
  Object.assign(server.state.config, ZERO_PERSISTENCE);
  const changing = fetchConfigAndLicense(serverUrl);
  // By now the database is new, and the synchronisation that fills it has not asked for the configuration yet.
  await server.waitForRequest('/users/me');
  server.configure({MobileEphemeralModeEnabled: 'false'});
  await changing;
  await eventually(async () => {
    const {database} = getServerDatabaseAndOperator(serverUrl);
    expect(await database.table('MyChannel').fetchCount()).toBe(2);
    expect((await getServer(serverUrl))?.persistenceFlag).toBe('');
  });
});

test('a change of mode that fails signs the server out, and keeps what is unsent for the next sign-in', async () => {
  const {serverUrl, server} = await signedInServer();
  await updateDraftMessage(serverUrl, 'channel', '', 'Half a thought');
  Object.assign(server.state.config, ZERO_PERSISTENCE);
  const relent = server.answerWith(403, '/users/me');
  expect(await fetchConfigAndLicense(serverUrl)).toHaveProperty('error');
  expect(await getServerCredentials(serverUrl)).toBeUndefined();

  relent();
  await NetworkManager.createClient(serverUrl);
  await login(serverUrl, {
    loginId: 'alice',
    password: 'practice',
    config: server.state.config,
    serverDisplayName: 'Practice',
  });
  const {database} = getServerDatabaseAndOperator(serverUrl);
  expect(await getDraft(database, 'channel')).toMatchObject({message: 'Half a thought'});
});
