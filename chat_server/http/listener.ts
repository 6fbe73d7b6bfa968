import {once} from 'node:events';
import {createServer, type IncomingMessage, type ServerResponse} from 'node:http';
import type {Socket} from 'node:net';
import type {Duplex} from 'node:stream';

import {type PageSource, servePage} from './page';
import {forwardSocket} from './proxy';

/** Answers requests for the chat server's own paths. */
export type Backend = {
  serve: (message: IncomingMessage, response: ServerResponse) => Promise<void>;
  upgrade: (message: IncomingMessage, socket: Duplex, head: Buffer) => Promise<void> | void;
};

const BACKEND_PATH = /^\/(api|plugins|oauth|login\/sso)\//;

/** Serves the page and the chat server behind it on one port of this machine. */
export async function listen(wantedPort: number, backend: Backend, page?: PageSource) {
  const sockets = new Set<Socket>();
  // Idle connections stay open: closing one can collide with its next request, and a test would fail now and then.
  const server = createServer({keepAliveTimeout: 0});

  server.on('connection', (socket) => {
    sockets.add(socket);
    socket.on('close', () => sockets.delete(socket));
  });
  server.on('request', (message, response) => {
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
    if (!server.listening) {
      await once(server.listen(port, '127.0.0.1'), 'listening');
    }
    const address = server.address();
    return address && typeof address === 'object' ? address.port : port;
  }

  const port = await open(wantedPort);
  return {
    port,
    url: `http://localhost:${port}`,
    /** Breaks every connection and stops listening. */
    stop: () =>
      new Promise<void>((resolve) => {
        server.close(() => resolve());
        sockets.forEach((socket) => socket.destroy());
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
