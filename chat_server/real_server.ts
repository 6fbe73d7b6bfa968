import type {IncomingMessage} from 'node:http';

import {listen, type ListenerOptions} from './http/listener';
import {forward, forwardSocket} from './http/proxy';
import {plainText} from './http/reply';

/** Serves the page in front of a real server, whose routes and websocket thereby share the page's origin. */
export function startProxy({serverUrl, ...options}: ListenerOptions & {serverUrl: string}) {
  return listen(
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
    options,
  );
}

/**
 * Whether the request names this machine as its host. A web page elsewhere can let its own host name lead here, and
 * must not reach a server that only this machine can reach.
 */
function isForThisMachine({headers: {host = ''}}: IncomingMessage): boolean {
  return /^(localhost|127\.0\.0\.1)(:\d+)?$/.test(host);
}

/**
 * Empties the setting that would lead the client's websocket past the proxy. Each change of settings brings it again.
 */
function withoutWebsocketUrl(json: string): string {
  return json.replace(/([{,]\s*"WebsocketURL"\s*:\s*)"[^"]*"/, '$1""');
}
