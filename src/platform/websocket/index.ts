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

  /** Both close it for good: no handler hears of it any more. */
  invalidate(): void;
  release(): Promise<void>;

  /** Both throw unless it is open. */
  send(text: string): void;
  sendBinary(bytes: Uint8Array<ArrayBuffer>): void;
  onOpen(handle: () => void): void;
  onClose(handle: (event: SocketCloseEvent) => void): void;
  onError(handle: (event: SocketErrorEvent) => void): void;

  /** The message is parsed; a frame that is no JSON is logged and dropped. */
  onMessage(handle: (event: {message: unknown}) => void): void;
}

export type WebsocketDriver = {
  /** A browser sends none. */
  sendsHeaders: boolean;
  connect(url: string, headers: Record<string, string>): WebSocket;
};

export {ReadyState} from './socket';

const kept = new Map<string, Socket>();

export const sockets = {
  /** The same socket for the same address, until it is invalidated. Its user signs in by a frame of its own. */
  async get(url: string, options: SocketOptions): Promise<NativeSocket> {
    const socket = kept.get(url) ?? new Socket(url, options, {onInvalidate: () => kept.delete(url)});
    socket.options = options;
    kept.set(url, socket);
    return socket;
  },

  /** Always a new socket. It is signed in by its "authorization" header, also where no header can be sent. */
  async create(url: string, options: SocketOptions): Promise<NativeSocket> {
    return new Socket(url, options, {signsIn: true});
  },
};
