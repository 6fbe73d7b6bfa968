import {once} from 'node:events';
import {createServer, type IncomingMessage, type ServerResponse} from 'node:http';
import {createServer as createGate, type Socket} from 'node:net';
import type {Duplex} from 'node:stream';

import {createLine, type FarEnd} from './line';
import {type PageSource, servePage} from './page';
import {forwardSocket} from './proxy';

/** Answers requests for the chat server's own paths. */
export type Backend = {
  serve: (message: IncomingMessage, response: ServerResponse) => Promise<void>;
  upgrade: (message: IncomingMessage, socket: Duplex, head: Buffer) => Promise<void> | void;
};

const BACKEND_PATH = /^\/(api|plugins|oauth|login\/sso)\//;

export type ListenerOptions = {
  /** If not given, any free port. */
  port?: number;
  page?: PageSource;
  /** How long everything takes to get here, and again to get back, as over a real line. */
  lineMs?: number;
  /** How much fits in a second each way, in 1000 bits. All connections share it, and the app's own files take none. */
  lineKbit?: number;
};

/** Serves the page and the chat server behind it on one port of this machine. */
export async function listen(
  backend: Backend,
  {
    port: wantedPort = 0,
    page,
    lineMs = Number(process.env.LINE_MS ?? 0),
    lineKbit = Number(process.env.LINE_KBIT ?? Infinity),
  }: ListenerOptions,
) {
  const farEndOf = lineMs > 0 || lineKbit < Infinity ? createLine(lineMs, lineKbit) : (socket: Socket) => socket;
  const connections = new Set<Duplex>();
  // Idle connections stay open: closing one can collide with its next request, and a test would fail now and then.
  const server = createServer({keepAliveTimeout: 0});
  const gate = createGate({allowHalfOpen: true, noDelay: true}, (socket) => {
    const connection = farEndOf(socket);
    connections.add(connection);
    connection.on('close', () => connections.delete(connection));
    server.emit('connection', connection);
  });

  server.on('request', (message, response) => {
    const connection: FarEnd = message.socket;
    connection.isHandingOutPage = !isForBackend(message);
    const serving = isForBackend(message) ? backend.serve(message, response) : servePage(page, message, response);
    serving.catch(() => response.destroy());
  });
  server.on('upgrade', (message, socket, head) => {
    socket.on('error', () => socket.destroy());
    upgrade(message, socket, head).catch(() => socket.destroy());
  });

  async function upgrade(message: IncomingMessage, socket: Duplex, head: Buffer): Promise<void> {
    if (isForBackend(message)) {
      await backend.upgrade(message, socket, head);
    } else if (page && 'metroUrl' in page) {
      forwardSocket(page.metroUrl, message, socket, head);
    } else {
      socket.destroy();
    }
  }

  async function open(port: number): Promise<number> {
    if (!gate.listening) {
      await once(gate.listen(port, '127.0.0.1'), 'listening');
    }
    const address = gate.address();
    return address && typeof address === 'object' ? address.port : port;
  }

  const port = await open(wantedPort);
  return {
    port,
    url: `http://localhost:${port}`,
    /** Breaks every connection and stops listening. */
    stop: () =>
      new Promise<void>((resolve) => {
        gate.close(() => resolve());
        connections.forEach((connection) => connection.destroy());
      }),
    /** Listens again, on the same port. */
    start: async () => {
      await open(port);
    },
  };
}

function isForBackend({url = ''}: IncomingMessage): boolean {
  return BACKEND_PATH.test(url);
}
