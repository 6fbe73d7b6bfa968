import {answerAlert} from '@test/alerts';
import {eventually} from '@test/eventually';
import {signedInServer, unknownServer} from '@test/signed_in_server';
import {waitFor} from '@testing-library/react-native';

import {updateDraftMessage} from '@/actions/local/draft';
import {getDraftText} from '@/actions/local/draft_text';
import {storeDeviceToken} from '@/actions/local/global';
import {setSystemValue} from '@/actions/local/system';
import {runNoted} from '@/actions/remote/command';
import {fetchConfigAndLicense} from '@/actions/remote/config';
import {fetchMe} from '@/actions/remote/current_user';
import {probeServer} from '@/actions/remote/ping';
import {fetchMyPreferences} from '@/actions/remote/preference';
import {logout} from '@/actions/remote/session';
import {findSession} from '@/actions/remote/session_notification';
import {login} from '@/actions/remote/sign_in';
import {NetworkManager} from '@/client/network_manager';
import {
  clearCachedServerCredentials,
  getPreauthSecret,
  getServerCredentials,
  removeServerCredentials,
  setServerCredentials,
} from '@/database/credentials';
import {DatabaseManager} from '@/database/manager';
import {serverDatabasePath} from '@/database/manager/files';
import {getServerDatabaseAndOperator, openDatabases} from '@/database/manager/open_databases';
import {getEndingSessions} from '@/database/queries/global';
import {getActiveServerUrl, getAllServers, getServer} from '@/database/queries/servers';
import {openServersOnce} from '@/managers/launch/lifecycle';
import {connectRouter} from '@/managers/navigation/root';
import {events} from '@/platform/events';
import {files} from '@/platform/files';
import {getCSRFFromCookie, rememberCookies} from '@/platform/http/cookies';
import {control as sqlite} from '@/platform/sqlite/driver.sim';
import {testDevice} from '@/platform/testing';
import {startDetached} from '@/utils/detached';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {noteTyped} from '@/utils/hands';
import {urlSafeBase64Encode} from '@/utils/ids';
import {getIntlShape} from '@/utils/intl';
import {perServer} from '@/utils/per_server';
import {delay} from '@/utils/promises';
import {forgetServer} from '@/utils/server_memory';
import {createServerStore} from '@/utils/store';
import {observeTeamsLoading, whileTeamLoads} from '@/utils/team_loading';

import {SessionManager} from '.';
import {onSessionEnd, sessionEndSteps} from './session_end';
import {switchToServer, switchToServerAndLogin} from './switching';
import {terminateSession} from './termination';

beforeEach(() => {
  connectRouter(testDevice.router.port);
  // Started twice, as when Android builds the app's view again.
  SessionManager.init();
  SessionManager.cleanup();
  SessionManager.init();
});
afterEach(() => {
  SessionManager.cleanup();
  sessionEndSteps.delete('test');
  sessionEndSteps.delete('alerts');
});

const routes = () => testDevice.router.moves().map(({pathname}) => pathname);
const isSignedIn = async (serverUrl: string) => (await getServerCredentials(serverUrl)) !== undefined;

test.each([false, true])('a logout leaves nothing behind (removing the server: %s)', async (removeServer) => {
  const {server, serverUrl} = await signedInServer();
  const token = (await getServerCredentials(serverUrl))?.token ?? '';
  await setServerCredentials(serverUrl, token, 'secret');
  const cache = `${files.cacheDir}/${urlSafeBase64Encode(serverUrl)}`;
  files.makeDir(cache);
  rememberCookies(serverUrl, {'set-cookie': 'QXCSRF=abc'});
  expect(sqlite.exists(serverDatabasePath(serverUrl))).toBe(true);

  expect(await logout(serverUrl, undefined, {removeServer})).toEqual({data: true});
  await waitFor(() => expect(routes()).toEqual([`/(unauthenticated)/${removeServer ? 'onboarding' : 'server'}`]));
  expect(testDevice.alerts.current()).toBeUndefined();
  expect(server.state.sessions.has(token)).toBe(false);
  expect(await isSignedIn(serverUrl)).toBe(false);
  expect(NetworkManager.findClient(serverUrl)).toBeUndefined();
  expect(sqlite.exists(serverDatabasePath(serverUrl))).toBe(false);
  expect(files.exists(cache)).toBe(false);
  expect(await getCSRFFromCookie(serverUrl)).toBeUndefined();
  expect(testDevice.notifications.removed).toEqual([{serverUrl, serverId: server.state.config.DiagnosticId}]);
  expect((await getServer(serverUrl))?.lastActiveAt).toBe(removeServer ? undefined : 0);
  expect(await getPreauthSecret(serverUrl)).toBe(removeServer ? undefined : 'secret');
});

test("a session's end leaves nothing of its server in memory, and other servers alone", async () => {
  const {serverUrl} = await signedInServer();
  const ended = jest.fn();
  const [facts, counts] = [perServer(() => ({name: ''}), ended), createServerStore(0)];
  [serverUrl, 'https://other'].forEach((url) => {
    facts.get(url).name = url;
    counts.of(url, 'channel').set(1);
    EphemeralStore.addRecentlyUnsavedSavedPost(url, 'post');
  });
  // This load is still running when its session ends.
  let finish = () => {};
  const load = whileTeamLoads(serverUrl, () => new Promise<void>((resolve) => (finish = resolve)));
  const isLoading: boolean[] = [];
  observeTeamsLoading(serverUrl).subscribe((value) => isLoading.push(value));

  await terminateSession(serverUrl);
  finish();
  await load;
  expect(facts.serverUrls()).toEqual(['https://other']);
  expect(ended.mock.calls).toEqual([[{name: serverUrl}]]);
  expect([serverUrl, 'https://other'].map((url) => counts.of(url, 'channel').get())).toEqual([0, 1]);
  expect(EphemeralStore.isRecentlyUnsavedSavedPost(serverUrl, 'post')).toBe(false);
  expect(isLoading).toEqual([true, false]);
  EphemeralStore.clearRecentlyUnsavedSavedPost('https://other', 'post');
});

const ENDS = {
  'the server has ended the session': (serverUrl: string) => terminateSession(serverUrl, {keepsUnsent: true}),
  'signing out': (serverUrl: string) => terminateSession(serverUrl),
  async 'the loss of her token'(serverUrl: string) {
    NetworkManager.invalidateClient(serverUrl);
    await removeServerCredentials(serverUrl);
    await getServerDatabaseAndOperator(serverUrl).database.close();
    openDatabases.serverDatabases.delete(serverUrl);
    // That shows only at a start, when the memory is empty.
    forgetServer(serverUrl);
  },
};

test.each([
  {after: 'the server has ended the session', loginId: 'alice', drafts: ['/echo', 'Half a thought']},
  {after: 'the server has ended the session', loginId: 'bob', drafts: []},
  {after: 'signing out', loginId: 'alice', drafts: []},
  {after: 'the loss of her token', loginId: 'alice', drafts: ['/echo', 'Half a thought']},
  {after: 'the loss of her token', loginId: 'bob', drafts: []},
] as const)('after $after, $loginId finds these drafts of alice: $drafts', async ({after, loginId, drafts}) => {
  const {serverUrl, server} = await signedInServer();
  await updateDraftMessage(serverUrl, 'channel', '', 'Half a thought');
  // This command fails only after the session has ended.
  const place = {serverUrl, channelId: 'town-square', rootId: ''};
  let finish = (_hasWorked: boolean) => {};
  const run = () => new Promise<boolean>((resolve) => (finish = resolve));
  await runNoted(place, {message: '/echo', files: [], metadata: null}, run);
  await ENDS[after](serverUrl);
  finish(false);
  await NetworkManager.createClient(serverUrl);
  await login(serverUrl, {loginId, password: 'practice', config: server.state.config, serverDisplayName: 'Practice'});
  const {database} = getServerDatabaseAndOperator(serverUrl);
  await eventually(async () => {
    expect((await getDraftText(place)).text).toBe(drafts[0] ?? '');
    expect((await database.table('Draft').fetch()).map(({message}) => message).toSorted()).toEqual(drafts);
  });
});

test.each([
  {options: {}, button: 'Cancel', staysSignedIn: true},
  {options: {}, button: 'Continue Anyway', staysSignedIn: false},
  {options: {logoutOnAlert: true}, button: 'OK', staysSignedIn: false},
  {options: {}, answer: {status: 'FAIL'}, button: 'Cancel', staysSignedIn: true},
  {options: {}, isFull: true, button: 'Cancel', staysSignedIn: true},
])(
  'after an unconfirmed logout and "$button", the user stays signed in: $staysSignedIn',
  async ({options, answer, isFull = false, button, staysSignedIn}) => {
    const {server, serverUrl} = await signedInServer();
    sqlite.setFull(isFull);
    if (answer) {
      server.answerWith(200, '/logout', {body: answer});
    } else {
      server.drop();
    }
    const result = logout(serverUrl, undefined, {...options, waitForAnswer: true});

    expect((await answerAlert(button)).title).toBe('Logout not complete');
    sqlite.setFull(false);
    expect(await result).toEqual({data: !staysSignedIn});
    await waitFor(() => expect(routes()).toHaveLength(staysSignedIn ? 0 : 1));
    // As at the next start.
    clearCachedServerCredentials();
    expect(await isSignedIn(serverUrl)).toBe(staysSignedIn);
    // Else the next start would finish the logout.
    await waitFor(async () => expect(await getEndingSessions()).toEqual([]));
  },
);

test.each([
  {which: 'active', moves: ['/(authenticated)/(home)/channel_list']},
  {which: 'background', moves: []},
])(
  'refusals by the $which server end exactly its session, once, and the user is offered its sign-in',
  async ({which, moves}) => {
    const [background, active] = [await signedInServer(), await signedInServer()];
    const [ended, other] = which === 'active' ? [active, background] : [background, active];
    const forgotten: string[] = [];
    onSessionEnd('test', (serverUrl) => forgotten.push(serverUrl));
    const alertsAtTheEnd: unknown[] = [];
    onSessionEnd('alerts', () => alertsAtTheEnd.push(testDevice.alerts.current()?.title));
    const relent = ended.server.answerWith(401);

    await Promise.all([fetchConfigAndLicense(ended.serverUrl), fetchConfigAndLicense(ended.serverUrl)]);
    await waitFor(() => expect([...openDatabases.serverDatabases.keys()]).toEqual([other.serverUrl]));
    await waitFor(() => expect(routes()).toEqual(moves));
    expect(forgotten).toEqual([ended.serverUrl]);
    // The alert comes first, so that nothing typed ends up in the other server's composer.
    expect(alertsAtTheEnd).toEqual(['Session Expired']);
    expect(await getActiveServerUrl()).toBe(other.serverUrl);
    expect(await other.client.getMe()).toMatchObject({id: 'user'});

    relent();
    expect((await answerAlert('Log in')).title).toBe('Session Expired');
    await waitFor(() => expect(routes().at(-1)).toMatch(/modals.*login$/));
    expect(testDevice.alerts.current()).toBeUndefined();
  },
);

test('whoever writes on one server finishes the sentence before the end of a session on another is told', async () => {
  const [{server, serverUrl}] = [await signedInServer(), await signedInServer()];
  server.answerWith(401);
  noteTyped();
  await fetchConfigAndLicense(serverUrl);
  await waitFor(() => expect(openDatabases.serverDatabases.size).toBe(1));
  expect(testDevice.alerts.current()).toBeUndefined();
  await eventually(() => expect(testDevice.alerts.current()?.title).toBe('Session Expired'));
});

test('the sign-in opens also if the other server has ended its session meanwhile', async () => {
  const sessions = [await signedInServer(), await signedInServer()];
  const relents = sessions.map(({server}) => server.answerWith(401));
  await Promise.all(sessions.map(({serverUrl}) => fetchConfigAndLicense(serverUrl)));
  await waitFor(() => expect(routes().at(-1)).toBe('/(unauthenticated)/server'));
  relents.forEach((relent) => relent());

  await answerAlert('Log in');
  await waitFor(() => expect(routes().at(-1)).toBe('/(unauthenticated)/login'));
});

test('after two sessions that end at once, the server that is left shows', async () => {
  const [left, ...ended] = [await signedInServer(), await signedInServer(), await signedInServer()];
  // The active server, which signed in last, is left first. The other one is still being left then.
  onSessionEnd('test', (serverUrl) => delay(serverUrl === ended[0].serverUrl ? 100 : 0));
  ended.forEach(({server}) => server.answerWith(401));
  await Promise.all(ended.map(({serverUrl}) => fetchConfigAndLicense(serverUrl)));
  await waitFor(() => expect([...openDatabases.serverDatabases.keys()]).toEqual([left.serverUrl]));
  await waitFor(() => expect(routes().at(-1)).toBe('/(authenticated)/(home)/channel_list'));
});

test('no sign-in is offered where an open share would cover it', async () => {
  const [{server, serverUrl}] = [await signedInServer(), await signedInServer()];
  testDevice.share.open([{isString: true, value: 'Have a look'}]);
  server.answerWith(401);
  await fetchConfigAndLicense(serverUrl);
  await waitFor(() => expect(testDevice.alerts.current()?.title).toBe('Session Expired'));
  expect(testDevice.alerts.current()?.buttons.map(({text}) => text)).not.toContain('Log in');
});

test('a refusal that overtakes the answer to a logout neither keeps the server listed nor alarms the user', async () => {
  const {server, serverUrl} = await signedInServer();
  const answer = server.stall('/users/logout');
  const removal = logout(serverUrl, undefined, {removeServer: true});
  await server.waitForRequest('/users/logout');
  server.answerWith(401, '/preferences');
  await fetchMyPreferences(serverUrl);
  await delay(200);
  answer();

  expect(await removal).toEqual({data: true});
  await waitFor(() => expect(routes()).toEqual(['/(unauthenticated)/onboarding']));
  expect(await getServer(serverUrl)).toBeUndefined();
  expect(testDevice.alerts.current()).toBeUndefined();
});

test('a server whose session has ended already is removed without a warning', async () => {
  const {server, serverUrl} = await signedInServer();
  server.answerWith(401);

  expect(await logout(serverUrl, undefined, {removeServer: true})).toEqual({data: true});
  await waitFor(() => expect(routes()).toEqual(['/(unauthenticated)/onboarding']));
  expect(await getServer(serverUrl)).toBeUndefined();
  expect(testDevice.alerts.current()).toBeUndefined();
});

test("after an expiry the sign-in opens above the other server's home", async () => {
  await signedInServer();
  events.emit('SESSION_EXPIRED', (await signedInServer()).serverUrl);
  await waitFor(() =>
    expect(routes()).toEqual(['/(authenticated)/(home)/channel_list', expect.stringMatching(/modals.*server$/)]),
  );
});

test('a logout never leads to a server whose database did not open', async () => {
  const [other, unreadable, active] = [await signedInServer(), await signedInServer(), await signedInServer()];
  await unreadable.database.close();
  openDatabases.serverDatabases.delete(unreadable.serverUrl);

  await logout(active.serverUrl);
  await waitFor(() => expect(routes()).toEqual(['/(authenticated)/(home)/channel_list']));
  expect(await getActiveServerUrl()).toBe(other.serverUrl);
  await logout(other.serverUrl);
  await waitFor(() => expect(routes().at(-1)).toBe('/(unauthenticated)/server'));
});

test('failing steps do not keep the messages on the device, and are repeated at the next start', async () => {
  const {serverUrl} = await signedInServer();
  onSessionEnd('test', () => Promise.reject(new Error('broken')));
  // It succeeds once there is room again.
  testDevice.secureStorage.failNextWrite('rejects');
  jest.spyOn(DatabaseManager, 'deleteServerDatabase').mockRejectedValueOnce(new Error('full'));

  expect(await terminateSession(serverUrl)).toEqual({});
  expect(await isSignedIn(serverUrl)).toBe(false);
  expect(sqlite.exists(serverDatabasePath(serverUrl))).toBe(false);
  expect(await getEndingSessions()).toMatchObject([{serverUrl}]);

  const deletion = jest.spyOn(DatabaseManager, 'deleteServerDatabase').mockRejectedValue(new Error('full'));
  expect(await terminateSession(serverUrl)).toMatchObject({error: [{operation: 'databaseOperation'}]});
  deletion.mockRestore();
});

test('only a signed-in server can be switched to; a signed-out one is prepared for its sign-in', async () => {
  const [first, second] = [await signedInServer(), await signedInServer()];
  await switchToServer(first.serverUrl);
  expect(await getActiveServerUrl()).toBe(first.serverUrl);

  await terminateSession(second.serverUrl);
  await switchToServer(second.serverUrl);
  expect(await getActiveServerUrl()).toBe(first.serverUrl);

  const onDone = jest.fn();
  await switchToServerAndLogin(second.serverUrl, getIntlShape('en'), onDone);
  expect(onDone).toHaveBeenLastCalledWith({config: second.server.state.config, license: second.server.state.license});

  second.server.state.config.DiagnosticId = first.server.state.config.DiagnosticId;
  await switchToServerAndLogin(second.serverUrl, getIntlShape('en'), onDone);
  expect(onDone).toHaveBeenLastCalledWith(undefined);
  expect(testDevice.alerts.current()?.message).toBe(
    'You are already connected to this server. In your list it is called Practice.',
  );
});

test('a session that ends during its sign-in leads back to the form, though no websocket tells of it', async () => {
  const server = await unknownServer();
  await probeServer(server.url);
  server.drop('/websocket');
  server.answerWith(401, '/sessions/device', {id: 'ended'});

  const config = server.state.config;
  await login(server.url, {loginId: 'alice', password: 'practice', config, serverDisplayName: 'Work'});
  await waitFor(() => expect(routes()).toEqual(['/(unauthenticated)/server']));
  expect(await getServer(server.url)).toMatchObject({identifier: '', lastActiveAt: 0});
  expect(await isSignedIn(server.url)).toBe(false);
});

test('an ended session is also noticed by an app that starts with an empty database', async () => {
  const {serverUrl, server, database} = await signedInServer();
  await database.table('System').where({id: 'CURRENT_USER_ID'}).destroyAllPermanently();
  server.endSessions('alice');
  await fetchMe(serverUrl);
  expect(await answerAlert('OK')).toMatchObject({title: 'Session Expired'});
  await waitFor(async () => expect(await isSignedIn(serverUrl)).toBe(false));
});

test('a server whose session ends while its gates are passed is not shown', async () => {
  const {serverUrl} = await signedInServer();
  await terminateSession(serverUrl);
  await DatabaseManager.setActiveServerDatabase(serverUrl);
  expect((await getServer(serverUrl))?.lastActiveAt).toBe(0);
});

test('the expiry is announced only while the app is left', async () => {
  const {server} = await signedInServer();
  const [session] = server.state.sessions.values();
  session.props = {os: 'Android'};

  testDevice.windowFocus.set(false);
  await waitFor(() => expect(testDevice.notifications.posted).toMatchObject([{fireDate: session.expires_at}]));
  testDevice.windowFocus.set(true);
  const {id} = testDevice.notifications.posted[0];
  await waitFor(() => expect(testDevice.notifications.cancelled).toEqual([id]));
});

test("the device's session is known by the surest sign", async () => {
  const {serverUrl} = await signedInServer();
  const sessions = [
    {id: 'web'},
    {id: 'phone', props: {os: 'Android'}},
    {id: 'mine', device_id: 'device'},
    {id: 'stored'},
  ].map((fields) => ({user_id: 'user', create_at: 0, expires_at: 1, ...fields}));
  expect((await findSession(serverUrl, sessions))?.id).toBe('phone');
  await storeDeviceToken('device');
  expect((await findSession(serverUrl, sessions))?.id).toBe('mine');
  await setSystemValue(serverUrl, 'SESSION_EXPIRATION', {id: 'stored', notificationId: '1', expiresAt: 1});
  expect((await findSession(serverUrl, sessions))?.id).toBe('stored');
});

test('the next start finishes each end of a session in whose middle the app was closed', async () => {
  const [asking, leaving, other] = [await signedInServer(), await signedInServer(), await signedInServer()];
  const token = (await getServerCredentials(asking.serverUrl))?.token ?? '';
  const reconnect = asking.server.drop('/logout');
  await logout(asking.serverUrl);
  expect(testDevice.alerts.current()?.title).toBe('Logout not complete');
  onSessionEnd('test', () => new Promise(() => {}));
  startDetached(terminateSession(leaving.serverUrl, {removeServer: true}), 'An end that is cut off');
  await waitFor(async () => expect(await isSignedIn(leaving.serverUrl)).toBe(false));

  sessionEndSteps.delete('test');
  for (const {serverUrl, database} of [asking, leaving, other]) {
    await database.close();
    openDatabases.serverDatabases.delete(serverUrl);
  }
  clearCachedServerCredentials();

  expect(await openServersOnce()).toEqual({hasCredentials: true});
  expect([...openDatabases.serverDatabases.keys()]).toEqual([other.serverUrl]);
  for (const {serverUrl} of [asking, leaving]) {
    expect(await isSignedIn(serverUrl)).toBe(false);
    expect(sqlite.exists(serverDatabasePath(serverUrl))).toBe(false);
  }
  expect((await getAllServers()).map(({url}) => url).sort()).toEqual([asking.serverUrl, other.serverUrl].sort());
  expect(await getEndingSessions()).toEqual([]);
  reconnect();
  await eventually(() => expect(asking.server.state.sessions.has(token)).toBe(false));
});

test('a logout on a full device also keeps the next start out, though the server never hears of it', async () => {
  const {server, serverUrl} = await signedInServer();
  server.drop('/logout');
  sqlite.setFull(true);
  await logout(serverUrl);
  sqlite.setFull(false);
  expect(testDevice.alerts.current()?.title).toBe('Logout not complete');
  // As at the next start.
  clearCachedServerCredentials();
  expect(await isSignedIn(serverUrl)).toBe(false);
});

test('a session that ends while a logout waits for an answer does not come back by "Cancel"', async () => {
  const {server, serverUrl} = await signedInServer();
  server.drop('/logout');
  sqlite.setFull(true);
  const result = logout(serverUrl, undefined, {waitForAnswer: true});
  await waitFor(() => expect(testDevice.alerts.current()?.title).toBe('Logout not complete'));
  sqlite.setFull(false);
  await terminateSession(serverUrl);
  await answerAlert('Cancel');
  await result;
  expect(await isSignedIn(serverUrl)).toBe(false);
});
