import type {WebsocketDriver} from './index';

/** React Native's `WebSocket` takes headers, of which the browser's types do not know. */
declare const WebSocket: new (
  url: string,
  protocols: null,
  options: {headers: Record<string, string>},
) => globalThis.WebSocket;

export const driver: WebsocketDriver = {
  sendsHeaders: true,
  connect: (url, headers) => new WebSocket(url, null, {headers}),
};
