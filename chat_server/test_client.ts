// Plain requests and a plain websocket, for the practice server's own tests.

import {once} from 'node:events';
import {type IncomingMessage, request} from 'node:http';

import {WebSocket} from 'ws';

import type {WebSocketMessage} from '@/types/websocket';

import {parseJson, readBody} from './http/request';
import {type ChatServer, type ChatServerOptions, startChatServer} from './server';

type Options = {token?: string; body?: unknown; headers?: Record<string, string>};

const closers: (() => unknown)[] = [];

afterEach(() => Promise.all(closers.splice(0).map((close) => close())));

export function afterTest(close: () => unknown): void {
  closers.push(close);
}

export async function start(options?: ChatServerOptions): Promise<ChatServer> {
  const server = await startChatServer(options);
  afterTest(server.close);
  return server;
}

/** Sends the path exactly as it is written. A buffer is sent as it is, and any other body as JSON. */
export async function send<Body = unknown>({port}: {port: number}, line: string, {token, body, headers}: Options = {}) {
  const [method, path] = line.split(' ');
  const sent = Buffer.isBuffer(body) ? body : Buffer.from(JSON.stringify(body) ?? '');
  const allHeaders = {...(token && {authorization: `BEARER ${token}`}), 'content-length': sent.length, ...headers};
  const answer = await new Promise<IncomingMessage>((resolve, reject) => {
    request({host: '127.0.0.1', port, method, path, headers: allHeaders, agent: false}, resolve)
      .on('error', reject)
      .end(sent);
  });
  const bytes = (await readBody(answer)) ?? Buffer.alloc(0);
  return {status: answer.statusCode, headers: answer.headers, bytes, body: parseJson(bytes) as Body};
}

/** Returns a function that sends requests below /api/v4 as this user. */
export function clientOf(server: ChatServer, name: string) {
  const token = server.tokenFor(name);
  return <Body = unknown>(line: string, body?: unknown, headers?: Options['headers']) =>
    send<Body>(server, line.replace(' ', ' /api/v4'), {token, body, headers});
}

/** Authenticates as a browser does, in the first frame. */
export async function connect({port}: {port: number}, token: string, query = '') {
  const socket = new WebSocket(`ws://127.0.0.1:${port}/api/v4/websocket${query}`);
  const events: WebSocketMessage[] = [];
  const waiting = new Map<number, () => void>();
  socket.on('message', (bytes: Buffer) => {
    const frame = JSON.parse(bytes.toString());
    return frame.seq_reply ? waiting.get(frame.seq_reply)?.() : events.push(frame);
  });
  const closed = new Promise((resolve) => socket.on('close', resolve));
  const act = (action: string, data?: unknown) =>
    new Promise<void>((resolve) => {
      waiting.set(waiting.size + 1, resolve);
      socket.send(JSON.stringify({action, seq: waiting.size, data}));
    });
  await once(socket, 'open');
  await act('authentication_challenge', {token});

  /** Returns the events since the last call. The ping is answered after all of them, so none is still on its way. */
  async function news(): Promise<WebSocketMessage[]> {
    await act('ping');
    return events.splice(0);
  }
  return {act, news, closed};
}
