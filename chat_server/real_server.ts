import type {IncomingMessage} from 'node:http';

import {listen} from './http/listener';
import type {PageSource} from './http/page';
import {forward, forwardSocket} from './http/proxy';
import {plainText} from './http/reply';

/** Serves the page in front of a real server, whose routes and websocket thereby share the page's origin. */
export function startProxy({serverUrl, port = 0, page}: {serverUrl: string; port?: number; page?: PageSource}) {
  return listen(
    port,
    {
      serve: async (message, response) => {
        if (!isForThisMachine(message)) {
          return plainText(403, 'Open the page on localhost.').send(response);
        }
        const isConfig = message.url?.startsWith('/api/v4/config/client');
        return forward(serverUrl, message, response, isConfig ? {rewrite: withoutWebsocketUrl} : {});
      },
      upgrade(message, socket, head) {
        if (isForThisMachine(message)) {
          forwardSocket(serverUrl, message, socket, head, withoutWebsocketUrl);
        } else {
          socket.destroy();
        }
      },
    },
    page,
  );
}

/** Any page can have its own host name lead here, and would reach a server that only this machine can. */
function isForThisMachine({headers: {host = ''}}: IncomingMessage): boolean {
  return /^(localhost|127\.0\.0\.1)(:\d+)?$/.test(host);
}

/** With that setting the client would open its websocket past the proxy. It also comes with each change of settings. */
function withoutWebsocketUrl(json: string): string {
  return json.replace(/([{,]\s*"WebsocketURL"\s*:\s*)"[^"]*"/, '$1""');
}
