/*
 * Relays HTTP requests and websockets to a target server. For HTTP, ask sends the request and
 * settles with the head of the answer; forward then streams the body through or, with a rewrite,
 * reads it whole first. For websockets, forwardSocket opens a connection of its own to the target
 * and joins it to the client's. Both ways share addressAt and headersFor.
 */
import http, {type IncomingMessage, type ServerResponse} from 'node:http';
import https from 'node:https';
import type {Duplex} from 'node:stream';
import {pipeline} from 'node:stream/promises';
import {URL} from 'node:url';

import {WebSocket, WebSocketServer} from 'ws';

import {ApiError} from './errors';
import {Reply} from './reply';
import {readBody} from './request';

type Rewrite = (text: string) => string;

const upgrader = new WebSocketServer({noServer: true, clientTracking: false});

/** Passes a request on to another server and its answer back. Headers can be added, and a text can be rewritten. */
export async function forward(
  target: string,
  message: IncomingMessage,
  response: ServerResponse,
  {headers, rewrite}: {headers?: Record<string, string>; rewrite?: Rewrite} = {},
): Promise<void> {
  // A rewrite works on plain text, so the target is asked not to compress. A failed connection
  // becomes undefined and is answered with 502.
  const answer = await ask(target, message, response, rewrite && {'accept-encoding': 'identity'}).catch(
    () => undefined,
  );
  if (!answer) {
    return new Reply(502, new ApiError(502, 'practice.proxy.app_error', `${target} does not answer.`)).send(response);
  }
  const {statusCode = 502} = answer;
  // A rewrite can change the length, so only the unchanged stream further down gets it back. Given
  // headers replace the target's of the same name.
  const {'set-cookie': _cookies, 'content-length': length, ...passed} = {...answer.headers, ...headers};
  if (rewrite) {
    const text = rewrite(String(await readBody(answer)));
    response.writeHead(statusCode, passed).end(text);
    return;
  }
  await pipeline(answer, response.writeHead(statusCode, {...passed, ...(length && {'content-length': length})}));
}

/** Connects a client's websocket with the same one of another server. */
export function forwardSocket(
  target: string,
  message: IncomingMessage,
  socket: Duplex,
  head: Buffer,
  rewrite?: Rewrite,
): void {
  // The far connection makes its own handshake with its own key, so the client's handshake headers
  // must not go along.
  const headers = Object.entries(headersFor(target, message)).filter(([name]) => !name.startsWith('sec-websocket-'));
  const far = new WebSocket(addressAt(target, message), {headers: Object.fromEntries(headers)});
  far.on('error', () => socket.destroy());
  far.on('close', () => socket.end());
  socket.on('close', () => far.terminate());
  // The client's upgrade is answered only once the target has accepted. If the target fails before
  // that, the socket is destroyed without a handshake.
  far.on('open', () =>
    upgrader.handleUpgrade(message, socket, head, (near) => {
      near.on('error', () => far.terminate());
      near.on('message', (data, binary) => far.send(data, {binary}));
      far.on('message', (data: Buffer, binary) =>
        near.send(binary || !rewrite ? data : rewrite(data.toString()), {binary}),
      );
    }),
  );
}

function ask(
  target: string,
  message: IncomingMessage,
  response: ServerResponse,
  headers = {},
): Promise<IncomingMessage> {
  return new Promise((resolve, reject) => {
    const {request} = target.startsWith('https:') ? https : http;
    const options = {method: message.method, headers: {...headersFor(target, message), ...headers}};
    const asking = request(addressAt(target, message), options, resolve).on('error', reject);
    // This event also follows a complete answer, so the request is dropped only if the answer was
    // not fully written.
    response.on('close', () => response.writableFinished || asking.destroy());
    message.pipe(asking);
  });
}

function addressAt(target: string, {url = '/'}: IncomingMessage): string {
  // Leaves exactly one slash between the two: "base/" and "/a?b=1" give "base/a?b=1".
  return `${target.replace(/\/+$/, '')}/${url.slice(1)}`;
}

/** Cookies are not passed on: browsers share them between all ports of localhost. */
function headersFor(target: string, {headers: {cookie: _cookie, ...headers}}: IncomingMessage) {
  const {host, origin} = new URL(target);
  return {...headers, host, ...(headers.origin && {origin})};
}
