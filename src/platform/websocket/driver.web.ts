/*
 * Leaves out the headers, which a browser's `WebSocket` cannot take.
 */
import type {WebsocketDriver} from './index';

export const driver: WebsocketDriver = {
  sendsHeaders: false,
  connect: (url) => new WebSocket(url),
};
