/*
 * Runs the sockets against a real `ws` server on a local scripted HTTP server, so that headers,
 * frames and closings cross an actual connection. Each test gets a new server and an unopened
 * socket. `connect` opens it and gives the server's end as `peer`, through which a test sends,
 * closes or falls silent.
 */
import {once} from 'node:events';

import {type ScriptedServer, startScriptedServer} from '@test/scripted_server';
import {type WebSocket, WebSocketServer} from 'ws';

import {driver} from './driver';
import {type NativeSocket, ReadyState, sockets} from './index';

const OPTIONS = {headers: {authorization: 'Bearer t'}, timeoutInterval: 5000};

let server: ScriptedServer;
let peers: WebSocketServer;
let url: string;
let socket: NativeSocket;

beforeEach(async () => {
  server = await startScriptedServer();
  peers = new WebSocketServer({server: server.http});
  url = server.url.replace('http', 'ws');
  socket = sockets.createUnsigned(url, OPTIONS);
});
afterEach(() => {
  // Comes before the peers are cut off, so their end reaches no handler of a finished test.
  socket.invalidate();
  peers.clients.forEach((peer) => peer.terminate());
  return server.stop();
});

async function connect(): Promise<{peer: WebSocket; authorization?: string}> {
  socket.open();
  // Waits for both sides, since either may be ready first. Events arrive only in a later turn, so
  // listening after `open` misses none.
  const [[peer, request]] = await Promise.all([
    once(peers, 'connection'),
    new Promise<void>((open) => socket.onOpen(open)),
  ]);
  return {peer, authorization: request.headers.authorization};
}

const closing = () => new Promise((resolve) => socket.onClose(resolve));

test('a socket sends its headers and frames, and hands on what is JSON', async () => {
  const {peer, authorization} = await connect();
  expect(authorization).toBe('Bearer t');

  // The byte 255 never occurs in UTF-8, so it would not survive being sent as text.
  socket.sendBinary(Uint8Array.of(0, 255));
  expect([...(await once(peer, 'message'))[0]]).toEqual([0, 255]);

  // Goes ahead of the good frame: were it handed on, the promise below would resolve with it
  // instead.
  peer.send('{broken');
  peer.send('{"seq":1}');
  expect(await new Promise((resolve) => socket.onMessage(resolve))).toEqual({message: {seq: 1}});
});

test('a socket that the server has closed tells why, and can be opened again', async () => {
  // Codes from 4000 to 4999 are free for applications, so this one cannot come from the protocol
  // itself.
  (await connect()).peer.close(4001, 'bye');
  expect(await closing()).toEqual({code: 4001, reason: 'bye', message: {code: 4001, reason: 'bye'}});
  await connect();
  expect(socket.readyState).toBe(ReadyState.OPEN);
});

test('closing does not wait for a dead line', async () => {
  // A paused peer reads nothing and never answers the closing, so the socket's own limit of 500 ms
  // must end it.
  (await connect()).peer.pause();
  socket.close();
  expect(socket.readyState).toBe(ReadyState.CLOSING);
  await closing();
  expect(socket.readyState).toBe(ReadyState.CLOSED);
});

test('a connection that does not open in time is closed', async () => {
  peers.close();
  server.replyWith('stall');
  socket = sockets.createUnsigned(url, {...OPTIONS, timeoutInterval: 100});
  socket.open();
  // A failed connection would give 1006 as well; the reason shows that the time limit ended it.
  expect(await closing()).toMatchObject({code: 1006, reason: 'The connection timed out.'});
});

test.each(['close', 'invalidate'] as const)('%s ends a connection that opens only afterwards', async (end) => {
  // Bound before the spy replaces it, or the mock would call itself.
  const connectReally = driver.connect.bind(driver);
  jest.spyOn(driver, 'connect').mockImplementationOnce((...request) => {
    const connection = connectReally(...request);
    // As on Android, closing does nothing to a connection that is still being made.
    jest.spyOn(connection, 'close').mockImplementationOnce(() => {});
    return connection;
  });
  const onOpen = jest.fn();
  socket.onOpen(onOpen);
  socket.open();
  // This first closing is swallowed by the mock. Only the second, made when the connection opens,
  // reaches the server and lets `peer` close.
  socket[end]();

  const [peer] = await once(peers, 'connection');
  await once(peer, 'close');
  expect(onOpen).not.toHaveBeenCalled();
});

test('nobody hears of an invalidated socket', async () => {
  const {peer} = await connect();
  const onClose = jest.fn();
  socket.onClose(onClose);
  socket.invalidate();
  await once(peer, 'close');
  expect(onClose).not.toHaveBeenCalled();
});
