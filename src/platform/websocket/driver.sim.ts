import NodeWebSocket from 'ws';

import type {WebsocketDriver} from './index';

export const driver: WebsocketDriver = {
  sendsHeaders: true,

  // It has the browser's handlers and methods; only the types of its events differ.
  connect: (url, headers) => new NodeWebSocket(url, {headers}) as unknown as WebSocket,
};
