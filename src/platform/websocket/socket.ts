/*
 * Wraps one platform connection at a time in a socket that can be reopened and whose closing never
 * waits long for the network. `open` makes a connection, whose events count only while it is the
 * current one. One time limit serves first the opening and then the closing. A close event and an
 * expired limit both end in `closed`, which lets the connection go before it tells the handler.
 */
import {startBackgroundTimer} from '@/platform/time';
import type {Timer} from '@/platform/types';
import {logError, logWarning} from '@/utils/log';

import {driver} from './driver';
import type {NativeSocket, SocketCloseEvent, SocketClosing, SocketErrorEvent, SocketOptions} from './index';

export const ReadyState = {CONNECTING: 0, OPEN: 1, CLOSING: 2, CLOSED: 3} as const;

const NORMAL_CLOSURE = 1000;
const ABNORMAL_CLOSURE = 1006;

// On a dead connection, the system reports the closing up to a minute late, and no new one could be opened until then.
const CLOSE_TIME_LIMIT = 500;

type Handlers = {
  open?: () => void;
  close?: (event: SocketCloseEvent) => void;
  error?: (event: SocketErrorEvent) => void;
  message?: (event: {message: unknown}) => void;
};

export class Socket implements NativeSocket {
  /**
   * Kept here and not read from the connection, because a connection that was let go may still be
   * closing while this socket is already closed.
   */
  readyState: number = ReadyState.CLOSED;
  private handlers: Handlers = {};
  private connection?: WebSocket;
  private timeLimit?: Timer;

  constructor(
    private readonly url: string,
    private readonly options: SocketOptions,
    private readonly role: {signsIn?: boolean} = {},
  ) {}

  open(): void {
    // A second call while connecting, open or closing does nothing.
    if (this.connection) {
      return;
    }
    const connection = driver.connect(this.url, this.options.headers);
    const listen =
      <Event>(handle: (event: Event) => void) =>
      (event: Event) => {
        try {
          // Events of an earlier connection can arrive after a new one was opened; they must not
          // touch its state.
          if (connection === this.connection) {
            handle(event);
          }
        } catch (error) {
          logError('A socket handler failed', error);
        }
      };
    const onOpen = listen<Event>(() => this.opened());
    connection.onopen = (event) => {
      // Tested outside `listen`, which would drop a late opening without closing the connection.
      if (connection === this.connection && this.readyState === ReadyState.CONNECTING) {
        onOpen(event);
      } else {
        // Android cannot close a connection while that is being made. Left open, it would keep the user online.
        connection.close(NORMAL_CLOSURE);
      }
    };
    connection.onmessage = listen(({data}) => this.received(data));
    // Changes no state: a `WebSocket` reports a close after an error, and that does the clearing.
    connection.onerror = listen(() => this.handlers.error?.({url: this.url}));
    connection.onclose = listen(({code, reason}) => this.closed({code, reason}));

    this.connection = connection;
    this.readyState = ReadyState.CONNECTING;
    this.closeAfter(this.options.timeoutInterval, {code: ABNORMAL_CLOSURE, reason: 'The connection timed out.'});
  }

  close(): void {
    if (this.connection && this.readyState !== ReadyState.CLOSING) {
      this.readyState = ReadyState.CLOSING;
      // Replaces the limit for opening. If no close event comes within it, the socket counts as
      // closed normally.
      this.closeAfter(CLOSE_TIME_LIMIT, {code: NORMAL_CLOSURE});
      this.connection.close(NORMAL_CLOSURE);
    }
  }

  invalidate(): void {
    // Emptied first, so nothing that follows from the closing reaches a handler.
    this.handlers = {};
    this.letGo();
  }

  send(text: string): void {
    this.openConnection().send(text);
  }

  sendBinary(bytes: Uint8Array<ArrayBuffer>): void {
    this.openConnection().send(bytes);
  }

  onOpen(handle: Handlers['open']): void {
    this.handlers.open = handle;
  }

  onClose(handle: Handlers['close']): void {
    this.handlers.close = handle;
  }

  onError(handle: Handlers['error']): void {
    this.handlers.error = handle;
  }

  onMessage(handle: Handlers['message']): void {
    this.handlers.message = handle;
  }

  private opened() {
    this.timeLimit?.cancel();
    // Must come before the sign-in, because `send` throws in any other state.
    this.readyState = ReadyState.OPEN;
    if (this.role.signsIn && !driver.sendsHeaders) {
      // `Headers` finds the name in any case; "Bearer abc" becomes "abc".
      const token = new Headers(this.options.headers).get('authorization')?.replace(/^bearer /i, '');

      // Number 0 leaves the numbering of the user's own frames as it is.
      this.send(JSON.stringify({action: 'authentication_challenge', seq: 0, data: {token}}));
    }
    // Called after the sign-in, so that what the handler sends follows it.
    this.handlers.open?.();
  }

  private received(frame: unknown) {
    let message: unknown;
    try {
      message = JSON.parse(String(frame));
    } catch {
      logWarning('A socket frame that is no JSON was dropped.');
      return;
    }
    this.handlers.message?.({message});
  }

  private closed(closing: SocketClosing) {
    // Comes first so that the handler may call `open` at once; it would return early if the old
    // connection were still set.
    this.letGo();
    this.handlers.close?.({...closing, message: closing});
  }

  private closeAfter(ms: number, closing: SocketClosing) {
    this.timeLimit?.cancel();
    this.timeLimit = startBackgroundTimer(ms, () => this.closed(closing));
  }

  private letGo() {
    const {connection} = this;
    this.timeLimit?.cancel();
    // Cleared before the closing below, so the old connection's own close event is ignored and the
    // handler hears of one closing only.
    this.connection = undefined;
    this.readyState = ReadyState.CLOSED;
    connection?.close(NORMAL_CLOSURE);
  }

  private openConnection(): WebSocket {
    if (!this.connection || this.readyState !== ReadyState.OPEN) {
      throw new Error('The socket is not open.');
    }
    return this.connection;
  }
}
