import NodeWebSocket from 'ws';

import type {WebsocketDriver} from './index';

export const driver: WebsocketDriver = {
  sendsHeaders: true,

  // This socket has the handlers and methods of the browser's. Only the types of its events differ.
  connect: (url, headers) => new NodeWebSocket(url, {headers}) as unknown as WebSocket,
};
