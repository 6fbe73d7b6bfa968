import {stopClock} from '@test/clock';
import {eventually} from '@test/eventually';
import {aPost} from '@test/fixtures';
import {listenTo} from '@test/listening';
import {logged} from '@test/log';
import {signedInServer} from '@test/signed_in_server';
import {emissionsOf} from '@test/streams';

import {setCurrentChannelId} from '@/actions/local/system';
import {markChannelAsRead} from '@/actions/remote/channel_unread';
import {handleFirstConnect as synchroniseFirst, handleReconnect as synchronise} from '@/actions/remote/sync/reconnect';
import {getMyChannel} from '@/database/queries/channel';
import {getPostById} from '@/database/queries/post';
import {getLastFullSync} from '@/database/queries/system';
import {getCurrentUser, getUserById} from '@/database/queries/user';
import {testDevice} from '@/platform/testing';

import {ServerConnection} from './connection';
import {WebsocketManager} from './manager';
import {observeOutage} from './outage';
import {handleFirstConnect, handleReconnect, isInCall} from './slots';

const serverUrls: string[] = [];

/** `syncs` lists each requested synchronisation. The first `failures` of them fail. */
async function managed({failures = 0, servers = 1} = {}) {
  const all = [];
  while (all.length < servers) {
    all.unshift(await signedInServer());
  }
  stopClock();
  const syncs: string[] = [];
  const sync = async (name: string) => (syncs.push(name) <= failures ? new Error('refused') : undefined);
  handleFirstConnect.fill((_, label) => sync(`first: ${label}`));
  handleReconnect.fill(() => sync('again'));
  isInCall.fill(() => false);

  serverUrls.push(...all.map(({serverUrl}) => serverUrl));
  await WebsocketManager.init(all.map(({serverUrl, server}) => ({serverUrl, token: server.tokenFor('alice')})));
  const [active, ...others] = all;
  const states = await emissionsOf(WebsocketManager.observeWebsocketState(active.serverUrl));
  const becomes = (state: string) => eventually(() => expect(states.at(-1)).toBe(state));
  return {...active, others, syncs, states, becomes};
}

async function opened() {
  const made = await managed();
  await WebsocketManager.openAll('Cold Start');
  await eventually(async () => expect((await getCurrentUser(made.database))?.status).toBe('online'));
  // A request that is still under way when a test moves the clock would count as silent, and have the socket checked.
  await made.client.getMe();
  return made;
}

/** Moves the clock in small steps, so that the real connection keeps up. Gives how long it took. */
async function timeUntil(check: () => unknown) {
  const start = Date.now();
  await eventually(() => {
    jest.advanceTimersByTime(100);
    return check();
  });
  return Date.now() - start;
}

afterEach(async () => {
  await Promise.all(serverUrls.splice(0).map((serverUrl) => WebsocketManager.invalidateClient(serverUrl)));
});

test('opens the active server at once and the others five seconds apart, each with one first synchronisation', async () => {
  const {others, syncs, states, becomes} = await managed({servers: 3});
  const second = await emissionsOf(WebsocketManager.observeWebsocketState(others[0].serverUrl));
  await Promise.all([WebsocketManager.openAll('Cold Start'), WebsocketManager.openAll('Cold Start')]);
  await becomes('connected');
  expect(syncs).toEqual(['first: Cold Start']);

  jest.advanceTimersByTime(5000);
  expect(syncs).toHaveLength(2);
  await eventually(() => expect(second).toContain('connected'));
  await WebsocketManager.openAll();
  jest.advanceTimersByTime(10_000);
  expect(syncs).toHaveLength(3);
  expect(states).toEqual(['connecting', 'connected']);
  expect(second).toEqual(['connecting', 'connected']);
});

test('over a short gap no message is lost, and the user is offline only while it lasts', async () => {
  const {server, database, syncs, becomes} = await opened();
  server.dropSockets();
  const {id} = server.as('bob').post('channel', 'meanwhile');
  await becomes('not_connected');
  await eventually(async () => expect((await getCurrentUser(database))?.status).toBe('offline'));

  jest.advanceTimersByTime(3000);
  await eventually(async () => expect((await getPostById(database, id))?.message).toBe('meanwhile'));
  await eventually(async () => expect((await getCurrentUser(database))?.status).toBe('online'));
  expect(syncs).toEqual(['first: Cold Start']);
});

test('whoever has read a channel without a network stays connected after it, and a synchronisation follows', async () => {
  const {server, serverUrl, database, syncs, states} = await opened();
  server.as('bob').post('channel', 'unread');
  await eventually(async () => expect((await getMyChannel(database, 'channel'))?.isUnread).toBe(true));
  const mendLine = server.drop();
  server.dropSockets();
  await markChannelAsRead(serverUrl, 'channel', {updateLocal: true});
  mendLine();
  await timeUntil(() => expect(syncs).toEqual(['first: Cold Start', 'again']));
  expect(states.slice(2)).toEqual(['not_connected', 'connected']);
});

test('a channel that was opened during a short gap gets its messages afterwards', async () => {
  const {server, operator, database, becomes} = await opened();
  const old = server.state.posts.save(aPost({id: 'old'}));
  server.state.postsInChannel.insert('channel', old);
  testDevice.facts.setTablet(true);
  server.dropSockets();
  await becomes('not_connected');
  await setCurrentChannelId(operator, 'channel');

  await timeUntil(async () => expect(await getPostById(database, 'old')).toBeDefined());
});

test('a mention between the first list of channels and the opening of a slow socket counts', async () => {
  const {server, client, database} = await managed();
  handleFirstConnect.fill(synchroniseFirst);
  handleReconnect.fill(synchronise);
  const open = server.stall('/websocket');
  const answer = server.delayAnswer('/channels/members');
  await WebsocketManager.openAll('Cold Start');
  await timeUntil(() => expect(server.requests.join()).toContain('/channels/members'));
  await client.getMe();
  server.as('bob').post('channel', '@alice');
  open();
  await eventually(() => expect(server.isConnected()).toBe(true));
  answer();
  await timeUntil(async () => expect(await getMyChannel(database, 'channel')).toMatchObject({mentionsCount: 1}));
});

test('a socket that takes a little longer than the first requests costs no second synchronisation', async () => {
  const {server, client, database, syncs} = await managed();
  handleFirstConnect.fill(synchroniseFirst);
  const open = server.stall('/websocket');
  await Promise.all([WebsocketManager.openAll('Cold Start'), server.waitForRequest('/teams/members')]);
  setTimeout(open, 400);
  await timeUntil(async () => expect(await getLastFullSync(database)).toBeGreaterThan(0));
  jest.advanceTimersByTime(10_000);
  await client.getMe();
  expect(syncs).toEqual([]);
});

test('a first synchronisation that hangs on a dead line holds up the next one for seconds only', async () => {
  const {server, syncs, becomes} = await managed();
  handleFirstConnect.fill(() => new Promise(() => {}));
  await WebsocketManager.openAll('Cold Start');
  await becomes('connected');
  server.dropSockets({forget: true});
  expect(await timeUntil(() => expect(syncs).toEqual(['again']))).toBeLessThan(30_000);
});

test('where a proxy lets no socket through, messages arrive late, and the app says so', async () => {
  const {server, serverUrl, database} = await managed();
  handleReconnect.fill(synchronise);
  handleFirstConnect.fill(synchroniseFirst);
  const lift = server.answerByProxy(502, '/websocket');
  const outages = await emissionsOf(observeOutage(serverUrl));
  await WebsocketManager.openAll('Cold Start');
  await timeUntil(() => expect(outages.at(-1)).toBe('late'));
  for (const text of ['one', 'two']) {
    const {id} = server.as('bob').post('channel', `@alice ${text}`);
    const ms = await timeUntil(async () => expect(await getPostById(database, id)).toBeDefined());
    expect(ms).toBeLessThan(90_000);
  }
  await markChannelAsRead(serverUrl, 'channel', {updateLocal: true});
  await timeUntil(() => expect(server.state.channelMembers.get('channel', 'user')?.mention_count).toBe(0));

  const letPingsThrough = server.answerByProxy(502, '/system/ping');
  await timeUntil(() => expect(outages.at(-1)).toBe('not_reachable'));
  letPingsThrough();
  expect(await timeUntil(() => expect(outages.at(-1)).toBe('late'))).toBeLessThan(30_000);
  lift();
  await timeUntil(() => expect(outages.at(-1)).toBeUndefined());
});

test('a server that answers nothing at all is asked for news more and more rarely', async () => {
  const {serverUrl, syncs} = await managed({failures: Infinity});
  const connection = new ServerConnection(serverUrl, '', undefined, () => {});
  for (let minute = 0; minute < 60; minute++) {
    connection.onSilence();
    await Promise.resolve();
    jest.advanceTimersByTime(60_000);
  }
  expect(syncs.length).toBeLessThan(20);
});

test('polls the statuses of the others each minute', async () => {
  const {server, database} = await opened();
  await eventually(async () => expect((await getUserById(database, 'other'))?.status).toBe('offline'));
  server.as('bob').request('PUT', '/api/v4/users/other/status', {user_id: 'other', status: 'dnd'});
  const ms = await timeUntil(async () => {
    jest.advanceTimersByTime(900);
    expect((await getUserById(database, 'other'))?.status).toBe('dnd');
  });
  expect(ms).toBeGreaterThanOrEqual(60_000);
});

test('out of sight a socket that stays open polls no statuses, and they are there again after the return', async () => {
  const {server, database} = await opened();
  const polls = () => server.requests.filter((request) => request.endsWith('/status/ids')).length;
  await eventually(() => expect(polls()).toBe(1));
  isInCall.fill(() => true);
  testDevice.appState.set('background');
  const hidden = Date.now();
  await timeUntil(() => {
    jest.advanceTimersByTime(900);
    expect(Date.now() - hidden).toBeGreaterThan(130_000);
  });
  server.as('bob').request('PUT', '/api/v4/users/other/status', {user_id: 'other', status: 'dnd'});
  testDevice.appState.set('active');
  await eventually(async () => expect((await getUserById(database, 'other'))?.status).toBe('dnd'));
  expect(polls()).toBe(2);
});

test('a session that the server has ended is noticed without the user doing anything', async () => {
  const {server} = await opened();
  const onLogout = listenTo('SERVER_LOGOUT');
  server.endSessions('alice');
  server.as('bob').post('channel', 'unheard');
  await timeUntil(() => expect(onLogout).toHaveBeenCalledWith(expect.objectContaining({isEndedByServer: true})));
});

test('repeats a failed synchronisation, ever more rarely, until one succeeds', async () => {
  const {serverUrl, syncs} = await managed({failures: 3});
  await WebsocketManager.initializeClient(serverUrl, 'Login');
  await timeUntil(() => expect(syncs).toHaveLength(2));

  expect(await timeUntil(() => expect(syncs).toHaveLength(3))).toBeGreaterThanOrEqual(6000);
  expect(await timeUntil(() => expect(syncs).toHaveLength(4))).toBeGreaterThanOrEqual(9000);
  jest.advanceTimersByTime(25_000);
  expect(WebsocketManager.isConnected(serverUrl)).toBe(true);
  expect(syncs).toEqual(['first: Login', 'again', 'again', 'again']);
});

test('connects and synchronises when a server that was down at the start comes up', async () => {
  const {server, serverUrl, syncs, becomes} = await managed({failures: 1});
  await server.stop();
  await WebsocketManager.initializeClient(serverUrl);
  await eventually(() => expect(logged()).toContain('websocket closed'));
  await server.start();

  await timeUntil(() => expect(syncs).toHaveLength(2));
  await becomes('connected');
});

test.each([
  {name: 'stays open for less than 15 seconds', ms: 14_999, hasCall: false, isOpen: true},
  {name: 'closes after 15 seconds', ms: 15_000, hasCall: false, isOpen: false},
  {name: 'stays open during a call', ms: 15_000, hasCall: true, isOpen: true},
])('in the background the socket $name, and is open after the return', async ({ms, hasCall, isOpen}) => {
  const {serverUrl} = await opened();
  isInCall.fill(() => hasCall);
  testDevice.appState.set('background');
  jest.advanceTimersByTime(ms);
  expect(WebsocketManager.isConnected(serverUrl)).toBe(isOpen);

  testDevice.appState.set('active');
  await timeUntil(() => expect(WebsocketManager.isConnected(serverUrl)).toBe(true));
});

test.each([
  {place: 'in front', state: 'active' as const},
  {place: 'behind a locked screen during a call', state: 'background' as const},
])('$place it closes without a network, opens with it, and connects anew when its kind changes', async ({state}) => {
  const {serverUrl, states, becomes} = await opened();
  isInCall.fill(() => state === 'background');
  testDevice.appState.set(state);
  testDevice.network.set({isConnected: false});
  await WebsocketManager.getClient(serverUrl)?.waitForClose();
  testDevice.network.set({type: 'wifi'});
  await becomes('connected');

  testDevice.network.set({type: 'cellular'});
  await timeUntil(() => expect(states).toHaveLength(6));
  expect(states.slice(2)).toEqual(['not_connected', 'connected', 'not_connected', 'connected']);
});

test('a replaced client closes without making the user offline', async () => {
  const {server, serverUrl, database} = await opened();
  await WebsocketManager.createClient(serverUrl, server.tokenFor('alice'));

  await eventually(() => expect(server.isConnected()).toBe(false));
  expect((await getCurrentUser(database))?.status).toBe('online');
});
