import {encode} from '@msgpack/msgpack';

import {getEndpoint} from '@/client/websocket/endpoint';
import {SECOND} from '@/constants/durations';
import {CALLS_PLUGIN_ID} from '@/constants/plugins';
import {Emitter} from '@/platform/events';
import {startBackgroundTimer} from '@/platform/time';
import type {Timer} from '@/platform/types';
import {type NativeSocket, ReadyState, type SocketCloseEvent, sockets} from '@/platform/websocket';
import {logDebug, logError} from '@/utils/log';
import {ensureString, isRecord} from '@/utils/type_tests';

const CONNECT_TIME_LIMIT = 30 * SECOND;
const RETRY_DELAY = SECOND;
const RETRY_DELAY_STEP = SECOND / 2;
const RECONNECTION_TIMEOUT = 30 * SECOND;

/** A connection that closes sooner never worked: some servers and proxies open one only to close it. */
const STEADY_AFTER = 5 * SECOND;

const PREFIX = `custom_${CALLS_PLUGIN_ID}`;

export const wsReconnectionTimeoutErr = new Error('max disconnected time reached');

type CallSocketEvents = {
  /** The server knows the connection, and can take the user into a call. */
  open: [];
  /** The socket is open again after it was lost. The ids tell the server whose call goes on. */
  reopen: [{originalConnID: string; prevConnID: string}];
  /** The server took the user into the call. */
  join: [];
  /** The server did not take the user into the call. */
  refuse: [text: string];
  /** A description or a candidate of the server's peer, as JSON text. */
  signal: [text: string];
  /** Emits `wsReconnectionTimeoutErr` last, when it gives up. */
  error: [unknown];
  close: [SocketCloseEvent];
};

/** The socket of one joined call, beside the usual one. Reconnects until `close`, or until that has failed for long. */
export class WebSocketClient extends Emitter<CallSocketEvents> {
  /** The first connection's id, by which the server knows the user's session in the call. */
  sessionId = '';

  private conn?: NativeSocket;
  private connectionId = '';
  private nextSeq = 1;
  private serverSeq = 0;
  private isClosed = false;
  private hasJoined = false;
  private openedAt?: number;
  private disconnectedAt?: number;
  private retryDelay = RETRY_DELAY;
  private retryTimer?: Timer;

  constructor(
    private readonly serverUrl: string,
    private readonly token: string,
  ) {
    super();
  }

  /** Resolves as soon as the first connection is being opened. */
  initialize(): Promise<void> {
    return this.connect();
  }

  /** Tells whether the message went out. If not, it is lost. */
  send(action: string, data?: object, {isBinary = false} = {}): boolean {
    const message = {action: `${PREFIX}_${action}`, seq: this.nextSeq++, ...(data && {data})};
    if (this.conn?.readyState !== ReadyState.OPEN) {
      return false;
    }
    if (isBinary) {
      this.conn.sendBinary(encode(message));
    } else {
      this.conn.send(JSON.stringify(message));
    }
    return true;
  }

  close(): void {
    this.isClosed = true;
    this.retryTimer?.cancel();
    this.conn?.invalidate();
    this.conn = undefined;
  }

  private async connect() {
    const endpoint = await getEndpoint(this.serverUrl);
    if (this.isClosed) {
      return;
    }
    if (!endpoint) {
      // The server's database is not open at the moment.
      this.reconnect();
      return;
    }
    const resumption = `connection_id=${encodeURIComponent(this.connectionId)}&sequence_number=${this.serverSeq}`;
    const conn = sockets.create(`${endpoint.url}?calls=true&${resumption}`, {
      headers: {authorization: `Bearer ${this.token}`},
      timeoutInterval: CONNECT_TIME_LIMIT,
    });
    this.conn?.invalidate();
    this.conn = conn;
    conn.onOpen(() => this.opened());
    conn.onError((error) => this.emit('error', error));
    conn.onClose((event) => {
      this.emit('close', event);
      this.reconnect();
    });
    conn.onMessage(({message}) => this.receive(message));
    conn.open();
  }

  private opened() {
    this.openedAt = Date.now();
    if (this.sessionId) {
      this.emit('reopen', {originalConnID: this.sessionId, prevConnID: this.connectionId});
    }
  }

  private reconnect() {
    if (this.isClosed) {
      return;
    }
    const now = Date.now();
    if (this.disconnectedAt === undefined || (this.openedAt && now - this.openedAt >= STEADY_AFTER)) {
      this.disconnectedAt = now;
      this.retryDelay = RETRY_DELAY;
    }
    this.openedAt = undefined;
    if (now - this.disconnectedAt >= RECONNECTION_TIMEOUT) {
      this.isClosed = true;
      this.emit('error', wsReconnectionTimeoutErr);
      return;
    }
    this.retryTimer = startBackgroundTimer(this.retryDelay, () => {
      logDebug('calls: attempting ws reconnection to', this.serverUrl);
      this.connect().catch((error: unknown) => {
        logError('calls: ws reconnection init failed', error);
        this.reconnect();
      });
    });
    this.retryDelay += RETRY_DELAY_STEP;
  }

  private receive(message: unknown) {
    if (!isRecord(message)) {
      return;
    }
    if (typeof message.seq === 'number') {
      this.serverSeq = message.seq + 1;
    }
    const {event, data} = message;
    if (!isRecord(data)) {
      return;
    }
    if (event === 'hello') {
      this.greeted(ensureString(data.connection_id));
    } else if (this.connectionId && (data.connID === this.connectionId || data.connID === this.sessionId)) {
      this.handle(event, data);
    }
  }

  private greeted(connectionId: string) {
    if (connectionId !== this.connectionId) {
      this.connectionId = connectionId;
      this.serverSeq = 0;
    }
    if (!this.sessionId) {
      this.sessionId = connectionId;
      this.emit('open');
    }
  }

  private handle(event: unknown, data: Record<string, unknown>) {
    if (event === `${PREFIX}_join`) {
      this.hasJoined = true;
      this.emit('join');
    } else if (event === `${PREFIX}_signal`) {
      this.emit('signal', ensureString(data.data));
    } else if (event === `${PREFIX}_error`) {
      this.emit('error', data);
      if (!this.hasJoined) {
        this.emit('refuse', ensureString(data.data) || 'the server has refused the call');
      }
    }
  }
}
