import {stopClock} from '@test/clock';
import {eventually} from '@test/eventually';
import {signedInServer} from '@test/signed_in_server';

import {SECOND} from '@/constants/durations';
import {openDatabases} from '@/database/manager/open_databases';

import {WebSocketClient, wsReconnectionTimeoutErr} from './signalling';

const closers: Array<() => void> = [];

afterEach(() => closers.splice(0).forEach((close) => close()));

async function anOpenSocket() {
  const {serverUrl, server} = await signedInServer();
  stopClock();
  const socket = new WebSocketClient(serverUrl, server.tokenFor('alice'));
  closers.push(() => socket.close());
  const heard = {open: jest.fn(), reopen: jest.fn(), error: jest.fn(), close: jest.fn()};
  socket.on('open', heard.open);
  socket.on('reopen', heard.reopen);
  socket.on('error', heard.error);
  socket.on('close', heard.close);
  await socket.initialize();
  await eventually(() => expect(heard.open).toHaveBeenCalledTimes(1));
  return {server, socket, ...heard};
}

test('a lost line is opened again, and the server told which one it was', async () => {
  const {server, socket, close, reopen} = await anOpenSocket();
  server.dropSockets();
  await eventually(() => expect(close).toHaveBeenCalled());
  expect(socket.send('mute')).toBe(false);

  jest.advanceTimersByTime(SECOND);
  const ids = {originalConnID: socket.sessionId, prevConnID: socket.sessionId};
  await eventually(() => expect(reopen.mock.calls).toEqual([[ids]]));
  expect(socket.send('leave')).toBe(true);
  // The lost message had a number, too.
  await eventually(() => expect(server.frames.at(-1)).toEqual({action: expect.stringMatching(/_leave$/), seq: 2}));
});

test('a line that was lost while the database is closed for a moment comes back as well', async () => {
  const {server, close, reopen} = await anOpenSocket();
  const {serverDatabases} = openDatabases;
  const database = serverDatabases.get(server.url)!;
  server.dropSockets();
  await eventually(() => expect(close).toHaveBeenCalled());
  serverDatabases.delete(server.url);
  jest.advanceTimersByTime(SECOND);
  serverDatabases.set(server.url, database);
  await eventually(() => {
    jest.advanceTimersByTime(SECOND);
    expect(reopen).toHaveBeenCalled();
  });
});

test.each(['refuses every connection', 'closes each connection at once'])(
  'a server that %s is given up after half a minute',
  async (fault) => {
    const {server, close, error, reopen} = await anOpenSocket();
    if (fault === 'refuses every connection') {
      await server.stop();
    } else {
      reopen.mockImplementation(() => server.dropSockets());
      server.dropSockets();
    }
    for (let closes = 1; !error.mock.calls.some(([reason]) => reason === wsReconnectionTimeoutErr); closes++) {
      await eventually(() => expect(close).toHaveBeenCalledTimes(closes));
      expect(closes).toBeLessThan(12);
      jest.advanceTimersByTime(10 * SECOND);
    }
    const attempts = close.mock.calls.length;
    jest.advanceTimersByTime(60 * SECOND);
    expect(close).toHaveBeenCalledTimes(attempts);
  },
);
