import {listen} from './http/listener';
import type {PageSource} from './http/page';
import {forward, forwardSocket} from './http/proxy';

/** Serves the page in front of a real server, whose routes and websocket thereby share the page's origin. */
export function startProxy({serverUrl, port = 0, page}: {serverUrl: string; port?: number; page?: PageSource}) {
  return listen(
    port,
    {
      serve: (message, response) => {
        const isConfig = message.url?.startsWith('/api/v4/config/client');
        return forward(serverUrl, message, response, isConfig ? {rewrite: withoutWebsocketUrl} : {});
      },
      upgrade: (message, socket, head) => forwardSocket(serverUrl, message, socket, head, withoutWebsocketUrl),
    },
    page,
  );
}

/** With that setting the client would open its websocket past the proxy. It also comes with each change of settings. */
function withoutWebsocketUrl(json: string): string {
  return json.replace(/([{,]\s*"WebsocketURL"\s*:\s*)"[^"]*"/, '$1""');
}
