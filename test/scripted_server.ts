import {once} from 'node:events';
import {createServer, type IncomingHttpHeaders} from 'node:http';
import type {AddressInfo} from 'node:net';

/**
 * A body that is neither text nor bytes is sent as JSON. "drop" breaks the line, "break" does so inside the body,
 * "stall" is silent, "half" falls silent inside the body.
 */
export type Reply =
  | {status?: number; headers?: Record<string, string>; body?: unknown}
  | 'break'
  | 'drop'
  | 'half'
  | 'stall';

type Received = {method?: string; url?: string; headers: IncomingHttpHeaders; body: string};

export type ScriptedServer = Awaited<ReturnType<typeof startScriptedServer>>;

/** A server for tests of the transport. It answers every request as it was told, or else with an empty 200. */
export async function startScriptedServer() {
  const received: Received[] = [];
  const replies: Reply[] = [];

  const http = createServer((request, response) => {
    const chunks: Buffer[] = [];
    request.on('data', (chunk) => chunks.push(chunk));
    request.on('end', () => {
      const {method, url, headers} = request;
      received.push({method, url, headers, body: Buffer.concat(chunks).toString()});
      const reply = replies.shift() ?? {};
      if (reply === 'drop') {
        response.destroy();
      } else if (reply === 'half') {
        response.writeHead(200, {'Content-Length': 100}).write('half');
      } else if (reply === 'break') {
        response.writeHead(200, {'Content-Length': 100}).write('half', () => response.destroy());
      } else if (reply !== 'stall') {
        const {status = 200, body = ''} = reply;
        const isReady = typeof body === 'string' || Buffer.isBuffer(body);
        response.writeHead(status, reply.headers).end(isReady ? body : JSON.stringify(body));
      }
      http.emit('received');
    });
  });
  await once(http.listen(0, '127.0.0.1'), 'listening');

  return {
    url: `http://127.0.0.1:${(http.address() as AddressInfo).port}`,
    http,
    received,
    replyWith: (...next: Reply[]) => replies.push(...next),
    nextRequest: () => once(http, 'received'),
    async stop() {
      http.close().closeAllConnections();
      await once(http, 'close');
    },
  };
}
