import {Socket} from './socket';

export type SocketOptions = {headers: Record<string, string>; timeoutInterval: number};

export type SocketClosing = {code?: number; reason?: string};

export type SocketCloseEvent = SocketClosing & {message: SocketClosing};

export type SocketErrorEvent = SocketClosing & {url: string};

/** Has one handler of each kind; a new one replaces the old. After it has closed it can be opened again. */
export interface NativeSocket {
  /** One of `ReadyState`. */
  readonly readyState: number;
  open(): void;
  close(): void;

  /** Closes it for good: no handler hears of it any more. */
  invalidate(): void;

  /** Both throw unless it is open. */
  send(text: string): void;
  sendBinary(bytes: Uint8Array<ArrayBuffer>): void;
  onOpen(handle: () => void): void;
  onClose(handle: (event: SocketCloseEvent) => void): void;
  onError(handle: (event: SocketErrorEvent) => void): void;

  /** The message is parsed; a frame that is not JSON is logged and dropped. */
  onMessage(handle: (event: {message: unknown}) => void): void;
}

export type WebsocketDriver = {
  /** A browser sends none. */
  sendsHeaders: boolean;
  connect(url: string, headers: Record<string, string>): WebSocket;
};

export {ReadyState} from './socket';

/**
 * Each call makes a socket of its own: two servers may name one address, and neither may take over the other's line.
 */
export const sockets = {
  /** The caller signs in by sending a message. */
  createUnsigned(url: string, options: SocketOptions): NativeSocket {
    return new Socket(url, options);
  },

  /** Signs in by the "authorization" header. Where no headers can be sent, its token goes into a first message. */
  create(url: string, options: SocketOptions): NativeSocket {
    return new Socket(url, options, {signsIn: true});
  },
};
