import type {IncomingMessage} from 'node:http';
import type {AddressInfo} from 'node:net';

import {stopClock} from '@test/clock';
import {eventually} from '@test/eventually';
import {logged} from '@test/log';
import {signedInServer} from '@test/signed_in_server';
import {type WebSocket, WebSocketServer} from 'ws';

import {MINUTE} from '@/constants/durations';
import {getServerCredentials, setServerCredentials} from '@/database/credentials';

import {WebSocketClient} from './client';

const endings: Array<() => void> = [];

afterEach(() => endings.splice(0).forEach((end) => end()));

/** `heard` lists the calls of the listener, and the text of each toast event. */
async function aClient(config: Record<string, string> = {}) {
  const {serverUrl, server} = await signedInServer({config});
  stopClock();
  const heard: unknown[] = [];
  const token = (await getServerCredentials(serverUrl))?.token ?? '';
  const client = new WebSocketClient(serverUrl, token, 'secret', {
    onFirstConnect: () => heard.push('first connect'),
    onReconnect: () => heard.push('synchronise'),
    onReliableReconnect: () => heard.push('reopened'),
    onSilence: () => heard.push('silence'),
    onClose: () => heard.push('closed'),
    onEvent: ({data}) => data.message && heard.push(data.message),
  });
  endings.push(() => client.invalidate());
  const say = (...texts: string[]) => texts.forEach((message) => server.emit('show_toast', {message}));
  const hears = async (...expected: string[]) => {
    await eventually(() => expect(heard).toEqual(expected));
    heard.length = 0;
  };
  return {serverUrl, server, client, token, heard, say, hears};
}

async function anOpenClient(config?: Record<string, string>) {
  const made = await aClient(config);
  await made.client.initialize(true);
  await made.hears('first connect');
  await eventually(() => expect(made.server.frames).toHaveLength(2));
  made.say('one');
  await made.hears('one');
  return made;
}

/** Connects to a socket server that does only what it is told. The configuration names it in place of the real one. */
async function aClientOfOddServer(serve: (socket: WebSocket, request: IncomingMessage) => void) {
  const odd = new WebSocketServer({port: 0, host: '127.0.0.1'});
  await new Promise((resolve) => odd.once('listening', resolve));
  odd.on('connection', serve);
  endings.push(() => odd.close());
  const url = `http://127.0.0.1:${(odd.address() as AddressInfo).port}`;
  return {...(await aClient({WebsocketURL: url})), url};
}

test('a server that names the address of another does not take over its connection', async () => {
  const tokens: unknown[] = [];
  const {url, client, token, heard} = await aClientOfOddServer((socket) =>
    socket.once('message', (frame: Buffer) => {
      const {data} = JSON.parse(frame.toString());
      tokens.push(data.token);
      socket.send(JSON.stringify({event: 'show_toast', seq: 0, data: {message: `for ${data.token}`}}));
    }),
  );
  const other = await aClient({WebsocketURL: url});
  await client.initialize(true);
  await other.client.initialize(true);
  await eventually(() => expect(heard).toEqual(['first connect', `for ${token}`]));
  await eventually(() => expect(other.heard).toEqual(['first connect', `for ${other.token}`]));
  expect(tokens).toHaveLength(2);
});

test('signs in, pings and tells of typing, in numbered frames and over one connection', async () => {
  const {server, client, token, hears} = await aClient();
  client.sendUserTypingEvent('channel');
  await Promise.all([client.initialize(true), client.initialize()]);
  await hears('first connect');
  await client.initialize();
  client.sendUserTypingEvent('channel', 'root');

  await eventually(() =>
    expect(server.frames).toEqual([
      {action: 'authentication_challenge', seq: 1, data: {token}},
      {action: 'ping', seq: 2},
      {action: 'user_typing', seq: 3, data: {channel_id: 'channel', parent_id: 'root'}},
    ]),
  );
  expect(logged()).not.toContain(token);
});

test('goes to the configured address, with origin, session and secret', async () => {
  const requests: IncomingMessage[] = [];
  const {client, token, url, hears} = await aClientOfOddServer((_, request) => requests.push(request));
  await client.initialize(true);
  await hears('first connect');

  expect(requests[0].url).toBe('/api/v4/websocket?connection_id=&sequence_number=0');
  expect(requests[0].headers).toMatchObject({
    origin: url,
    authorization: `Bearer ${token}`,
    'x-tavrinelle-preauth-secret': 'secret',
  });
});

test.each([
  {name: 'resumes without losing or repeating an event', forget: false, after: ['reopened', 'two', 'three']},
  {name: 'asks for a synchronisation when the server cannot resume', forget: true, after: ['reopened', 'synchronise']},
])('after a broken line it $name', async ({forget, after}) => {
  const {server, say, hears} = await anOpenClient();
  server.dropSockets({forget});
  say('two', 'three');
  await hears('closed');

  jest.advanceTimersByTime(3000);
  await hears(...after);
  say('four');
  await hears('four');
});

test('a jump in the sequence drops what follows, and ends in a new connection and one synchronisation', async () => {
  const {server, client, say, hears} = await anOpenClient();
  const firstId = client.getConnectionId();
  server.loseNextEvent();
  say('two', 'three', 'four');
  await hears('closed');
  expect(logged().match(/missed websocket event/g)).toHaveLength(1);

  jest.advanceTimersByTime(3000);
  await hears('reopened', 'synchronise');
  expect([firstId, '']).not.toContain(client.getConnectionId());
  say('five');
  await hears('five');
});

test('with a server that cannot resume, a jump and each reopening ask for a synchronisation', async () => {
  const {server, client, say, hears} = await anOpenClient({Version: '6.4.9', EnableReliableWebSockets: 'false'});
  server.loseNextEvent();
  say('two', 'three', 'four');
  await hears('synchronise', 'three', 'four');
  expect(client.getConnectionId()).toBe('');

  server.dropSockets();
  await hears('closed');
  jest.advanceTimersByTime(3000);
  await hears('synchronise');
  say('five');
  await hears('five');
});

test('a gap that is noted while a connection opens leaves it alone, and a synchronisation follows', async () => {
  const {client, hears} = await aClient();
  await client.initialize(true);
  client.noteGap();
  await hears('reopened', 'synchronise');
});

test('stays open while pings are answered, and closes 30 seconds after one that is not', async () => {
  const {server, client, say, hears} = await anOpenClient();
  server.ignoreFrames();
  jest.advanceTimersByTime(30_000);
  say('two');
  await hears('two');
  jest.advanceTimersByTime(29_999);
  expect(client.isConnected()).toBe(true);
  jest.advanceTimersByTime(1);
  await hears('closed');
});

test('a dead line that is probed closes within seconds, and a living one stays', async () => {
  const {server, client, say, hears} = await anOpenClient();
  client.probe();
  await eventually(() => expect(server.frames).toHaveLength(3));
  say('two');
  await hears('two');
  jest.advanceTimersByTime(5000);
  expect(client.isConnected()).toBe(true);

  server.ignoreFrames();
  client.probe();
  jest.advanceTimersByTime(5000);
  await hears('closed');
});

test.each([
  {name: 'waits for its answer', isAnswered: false},
  {name: 'has its answer', isAnswered: true},
])('a living line stays open when the regular ping follows while a probe $name', async ({isAnswered}) => {
  const {server, client, say, hears} = await anOpenClient();
  jest.advanceTimersByTime(29_999);
  client.probe();
  if (isAnswered) {
    await eventually(() => expect(server.frames).toHaveLength(3));
    say('two');
    await hears('two');
  }
  jest.advanceTimersByTime(1);
  expect(client.isConnected()).toBe(true);
  if (isAnswered) {
    // The time for the answer to the probe is over, but not yet that for the answer to the regular ping.
    jest.advanceTimersByTime(5000);
    expect(client.isConnected()).toBe(true);
  }
});

test('a line that opens but carries nothing counts as an outage until it does', async () => {
  let opened = 0;
  const {client, hears, heard} = await aClientOfOddServer((socket) => {
    opened += 1;
    if (opened === 3) {
      socket.send(JSON.stringify({event: 'hello', seq: 0, data: {connection_id: 'new'}}));
    }
  });
  await client.initialize(true);
  await hears('first connect');
  jest.advanceTimersByTime(30_000);
  await hears('silence', 'closed');

  // As when the app goes to the background and comes back, which says nothing about the line.
  client.close();
  await client.initialize();
  await eventually(() => expect([opened, client.isConnected()]).toEqual([2, true]));
  expect(heard).toEqual([]);
  jest.advanceTimersByTime(30_000);
  await hears('silence', 'closed');

  jest.advanceTimersByTime(3000);
  await hears('reopened', 'synchronise');
});

test('drops frames that are no JSON or no events, says so, and goes on', async () => {
  const frames = ['<html>', 'null', '[1]', '{"event":"posted"}', '{"seq":0}', '{"seq":1,"data":{"message":"one"}}'];
  const {client, hears} = await aClientOfOddServer((socket) => frames.forEach((frame) => socket.send(frame)));
  await client.initialize(true);

  await hears('first connect', 'one');
  expect(logged().match(/was dropped/g)).toHaveLength(4);
});

test('asks a server that closes at once ever more rarely, and after a while brings the news without it', async () => {
  const {client, hears} = await aClientOfOddServer((socket) => socket.close());
  const initialize = jest.spyOn(client, 'initialize');
  await client.initialize(true);
  await hears('first connect', 'closed');

  for (const [seconds, ...told] of [
    ...Array.from({length: 6}, () => [3, 'reopened'] as const),
    [3, 'reopened', 'silence'] as const,
    ...[24, 27, 30, 33, 36, 39, 42, 45, 48, 51, 54, 57, 60, 60].map((pause) => [pause, 'silence'] as const),
  ]) {
    initialize.mockClear();
    jest.advanceTimersByTime(seconds * 1000 - 1);
    expect(initialize).not.toHaveBeenCalled();
    jest.advanceTimersByTime(1);
    await hears(...told, 'closed');
  }
  expect(logged().match(/websocket closed/g)).toHaveLength(1);

  // As when the app goes to the background and comes back.
  client.close();
  jest.advanceTimersByTime(60_000);
  await client.initialize();
  await hears('silence', 'closed');
  jest.advanceTimersByTime(3000);
  await hears('closed');
});

test('synchronises ever more rarely with a server that greets again and again', async () => {
  let greetings = 0;
  const {client, hears} = await aClientOfOddServer((socket) => {
    const greet = () =>
      socket.send(JSON.stringify({event: 'hello', seq: 0, data: {connection_id: `id${++greetings}`}}));
    socket.once('message', () => {
      socket.send(JSON.stringify({seq_reply: 2, data: {text: 'pong'}}));
      greet();
      greet();
      greet();
    });
  });
  const initialize = jest.spyOn(client, 'initialize');
  await client.initialize(true);
  await hears('first connect', 'closed');

  for (const seconds of [3, 3, 3, 27, 51]) {
    initialize.mockClear();
    jest.advanceTimersByTime(seconds * 1000 - 1);
    expect(initialize).not.toHaveBeenCalled();
    jest.advanceTimersByTime(1);
    await hears('reopened', 'synchronise', 'closed');
  }
});

test('connects again within seconds each time that an event is lost now and then', async () => {
  const {server, say, hears} = await anOpenClient();
  for (let losses = 0; losses < 8; losses++) {
    jest.setSystemTime(Date.now() + 2 * MINUTE);
    server.loseNextEvent();
    say('lost', 'next');
    await hears('closed');
    jest.advanceTimersByTime(3000);
    await hears('reopened', 'synchronise');
  }
});

test('signs in with the token that the server has renewed meanwhile', async () => {
  const {server, serverUrl, hears} = await anOpenClient();
  await setServerCredentials(serverUrl, 'renewed');
  server.frames.length = 0;
  server.dropSockets();
  await hears('closed');
  jest.advanceTimersByTime(3000);
  await eventually(() => expect(server.frames[0]).toMatchObject({data: {token: 'renewed'}}));
});

test('a stop holds, also against an attempt that is under way', async () => {
  const {server, client, hears} = await anOpenClient();
  client.close();
  await client.waitForClose();
  await hears('closed');
  const attempt = client.initialize();
  client.close();
  await attempt;

  expect(jest.getTimerCount()).toBe(0);
  await eventually(() => expect(server.isConnected()).toBe(false));
});
