import {MINUTE, SECOND} from '@/constants/durations';
import {WebsocketEvents} from '@/constants/websocket';
import {getServerCredentials} from '@/database/credentials';
import {preciseNow, startBackgroundTimer} from '@/platform/time';
import type {Timer} from '@/platform/types';
import {type NativeSocket, ReadyState, type SocketClosing, sockets} from '@/platform/websocket';
import type {WebSocketMessage} from '@/types/websocket';
import {startDetached} from '@/utils/detached';
import {logDebug, logError, logInfo, logWarning} from '@/utils/log';
import {delay} from '@/utils/promises';
import {ensureString} from '@/utils/type_tests';

import {connectionHeaders, getEndpoint} from './endpoint';
import {readFrame, type Reply} from './frames';
import {Heartbeat} from './heartbeat';

const CONNECT_TIME_LIMIT = 30 * SECOND;
/** The pause before a lost connection is opened again, and between the first attempts. */
export const RETRY_DELAY = 3 * SECOND;
const MAX_RETRY_DELAY = 5 * MINUTE;
const QUICK_RETRIES = 7;
/** Where no connection works, a synchronisation brings the news after each attempt, but not after each quick one. */
const NEWS_PAUSE = {least: 20 * SECOND, most: MINUTE};
const LONGEST_WAIT_MS = 500;
const TLS_HANDSHAKE_FAILED = 1015;

export type SocketListener = {
  /** The first connection is open. The owner synchronises by itself then. */
  onFirstConnect(): void;
  /** Events may have been missed: the owner must synchronise. */
  onReconnect(): void;
  /**
   * The connection is open again, and missed events were asked for. If the server lacks them, `onReconnect` follows.
   */
  onReliableReconnect(): void;
  /** No connection works, as behind some proxies: the owner must synchronise. Repeated from time to time. */
  onSilence(): void;
  onEvent(event: WebSocketMessage): void;
  onClose(): void;
};

/** The websocket of one server. It passes on each event once and in order, and reconnects until it is stopped. */
export class WebSocketClient {
  /**
   * The connection that is open or to be opened. During the `first` one the owner synchronises by itself. Before a
   * `later` one events may have been missed. With `none` the client stays closed.
   */
  private wanted: 'none' | 'first' | 'later' = 'none';

  /**
   * What the latest connection has carried: nothing yet, or frames. The line is `doubted` after a connection that
   * opened but carried nothing, and after many that were refused. The next one is then announced only with its first
   * frame.
   */
  private line: 'unheard' | 'live' | 'doubted' = 'unheard';

  /** By `preciseNow`, when the latest connection began that resumes none: what happened before has come in no event. */
  gapEndedAt = -Infinity;

  private conn?: NativeSocket;
  private url = '';
  /** Whether the server can resume a lost connection. */
  private isReliable = false;
  private connectFailCount = 0;
  /** The number of the next frame that the client sends. */
  private frameNumber = 1;

  /** Whether the server has given this connection its id. */
  private isGreeted = false;
  /** How often events were out of order, each time within a minute of the last time or of the connection's opening. */
  private disorders = 0;
  private inOrderSince = 0;
  private silenceToldAt = -Infinity;

  // These two survive a lost connection: they tell the server where to resume.
  private connectionId = '';
  private serverSequence = 0;

  private retryTimer?: Timer;
  private readonly heartbeat = new Heartbeat(
    () => this.sendMessage(WebsocketEvents.PING),
    () => this.giveUp(),
  );
  private readonly closeWaiters: Array<() => void> = [];

  constructor(
    private readonly serverUrl: string,
    private token: string,
    private readonly preauthSecret: string | undefined,
    private readonly listener: SocketListener,
  ) {}

  /** Begins to connect unless there is a connection. Resolves before the connection is open. */
  async initialize(isFirst = false): Promise<void> {
    if (isFirst && !this.conn) {
      this.wanted = 'first';
    } else if (this.wanted === 'none') {
      this.wanted = 'later';
    }
    if (!this.conn) {
      await this.connect();
    }
  }

  /** Closes the connection, and opens no other before the next `initialize`. */
  close(): void {
    this.wanted = 'none';
    this.connectFailCount = 0;
    this.clearTimers();
    this.conn?.close();
  }

  /** Closes the connection and forgets where to resume, so that the next one ends in `onReconnect`. */
  startAfresh(): void {
    this.connectionId = '';
    this.endFirst();
    this.conn?.close();
  }

  /** Makes the listener synchronise as if events were missed: now, or with the next connection. */
  noteGap(): void {
    if (this.isConnected()) {
      this.listener.onReconnect();
    } else if (this.connectionId) {
      this.startAfresh();
    } else {
      // A connection that is being opened stays: it resumes nothing, and may need its time on a slow line.
      this.endFirst();
    }
  }

  /**
   * Call this before the channels are fetched: it waits a moment for the first connection to open. What happens between
   * the fetching and the opening comes in no event, and would cost another synchronisation.
   */
  async waitForFirstConnection(): Promise<void> {
    const latest = preciseNow() + LONGEST_WAIT_MS;
    while (this.wanted === 'first' && !this.isConnected() && preciseNow() < latest) {
      await delay(20);
    }
    if (!this.isConnected()) {
      this.endFirst();
    }
  }

  /** Drops the connection if the server does not answer within seconds. */
  probe(): void {
    if (this.isConnected()) {
      this.heartbeat.probe();
    }
  }

  /** Resolves when the connection is closed: half a second after `close` at the latest, which the platform ensures. */
  async waitForClose(): Promise<void> {
    if (this.conn) {
      await new Promise<void>((resolve) => this.closeWaiters.push(resolve));
    }
  }

  /** Drops the connection and all timers without telling the listener. */
  invalidate(): void {
    this.clearTimers();
    this.conn?.invalidate();
    this.conn = undefined;
    this.frameNumber = 1;
    this.closeWaiters.splice(0).forEach((resolve) => resolve());
  }

  isConnected(): boolean {
    return this.conn?.readyState === ReadyState.OPEN;
  }

  /** Empty until the server has told it, and with a server that cannot resume connections. */
  getConnectionId(): string {
    return this.connectionId;
  }

  /** Sends nothing unless the connection is open. */
  sendMessage(action: string, data?: object): void {
    if (this.isConnected()) {
      this.conn?.send(JSON.stringify({action, seq: this.frameNumber++, data}));
    }
  }

  sendUserTypingEvent(channelId: string, rootId = ''): void {
    this.sendMessage('user_typing', {channel_id: channelId, parent_id: rootId});
  }

  private async connect() {
    const [endpoint, credentials] = await Promise.all([
      getEndpoint(this.serverUrl),
      getServerCredentials(this.serverUrl),
    ]);
    if (!endpoint) {
      this.endFirst();
      return;
    }
    if (this.wanted === 'none' || this.conn) {
      return;
    }
    // A server may renew the token with any answer, and then refuses the old one.
    this.token = credentials?.token ?? this.token;
    const resumption = `?connection_id=${encodeURIComponent(this.connectionId)}&sequence_number=${this.serverSequence}`;
    this.isReliable = endpoint.isReliable;
    this.url = endpoint.url + (this.isReliable ? resumption : '');

    const headers = connectionHeaders(this.serverUrl, endpoint.origin, this.token, this.preauthSecret);
    this.open(sockets.createUnsigned(this.url, {headers, timeoutInterval: CONNECT_TIME_LIMIT}));
  }

  private open(conn: NativeSocket) {
    if (this.connectFailCount === 0) {
      logInfo(`websocket connecting to ${this.url}`);
    }
    conn.onOpen(() => this.opened());
    conn.onMessage(({message}) => this.received(message));
    conn.onError(() => this.failed());
    conn.onClose((closing) => this.closed(closing));

    // `open` throws for a malformed address, and then the connection is not kept.
    conn.open();
    this.clearTimers();
    this.conn = conn;
    this.line = this.line === 'doubted' ? 'doubted' : 'unheard';
  }

  private opened() {
    this.isGreeted = false;
    this.inOrderSince = Date.now();
    if (!this.isReliable) {
      this.gapEndedAt = preciseNow();
      this.serverSequence = 0;
    }
    this.sendMessage('authentication_challenge', {token: this.token});
    this.heartbeat.start();
    if (this.line !== 'doubted') {
      this.tellOpening();
    }
  }

  private tellOpening() {
    if (this.wanted === 'first') {
      logInfo('websocket connected to', this.url);
      this.listener.onFirstConnect();
      return;
    }
    logInfo('websocket re-established connection to', this.url);
    if (this.isReliable) {
      this.listener.onReliableReconnect();
    } else {
      this.listener.onReconnect();
    }
  }

  private giveUp() {
    this.doubtIfUnheard();
    this.conn?.close();
  }

  private doubtIfUnheard() {
    this.line = this.line === 'live' ? 'live' : 'doubted';
  }

  private received(message: unknown) {
    // Events that come while the connection closes do not count. They are sent again, or a synchronisation follows.
    if (!this.isConnected()) {
      return;
    }
    const frame = readFrame(message);
    if (!frame) {
      logWarning('A socket frame that is neither event nor reply was dropped.');
      return;
    }
    const wasDoubted = this.line === 'doubted';
    this.line = 'live';
    if (wasDoubted) {
      this.tellOpening();
    }
    if ('seq_reply' in frame) {
      this.receivedReply(frame);
    } else {
      this.receivedEvent(frame);
    }
  }

  private receivedReply(reply: Reply) {
    if (reply.error) {
      logWarning(reply);
    }
    if (reply.data.text === WebsocketEvents.PONG) {
      this.heartbeat.answered();

      // An open connection is not enough: a server that closes each one at once must be asked less and less often.
      this.connectFailCount = 0;
    }
  }

  private receivedEvent(event: WebSocketMessage) {
    if (this.isReliable && event.event === WebsocketEvents.HELLO) {
      this.greeted(ensureString(event.data.connection_id));
    }
    if (event.seq !== this.serverSequence) {
      logInfo(this.url, `missed websocket event, act_seq=${event.seq} exp_seq=${this.serverSequence}`);
      this.noteDisorder();
      if (this.isReliable || this.disorders > 1) {
        this.startAfresh();
        return;
      }
      this.listener.onReconnect();
    }
    this.serverSequence = event.seq + 1;
    this.listener.onEvent(event);
  }

  /**
   * Notes that events are missing or out of order, which causes a synchronisation each time. A server that keeps doing
   * this is connected to ever more rarely.
   */
  private noteDisorder() {
    const now = Date.now();
    this.disorders = now - this.inOrderSince < MINUTE ? this.disorders + 1 : 1;
    this.inOrderSince = now;
    this.connectFailCount += 2 ** (this.disorders - 1);
  }

  private greeted(connectionId: string) {
    logInfo(this.url, 'got connection id ', connectionId);
    // A server greets each connection once. A further id would cost a synchronisation: it counts as out of order.
    if (connectionId === this.connectionId || this.isGreeted) {
      return;
    }
    this.isGreeted = true;
    this.gapEndedAt = preciseNow();
    logInfo(
      this.url,
      this.connectionId
        ? 'got a new connection due to long timeout, or server restart, or sequence number is not found'
        : 'got the expected new connection id',
    );
    this.connectionId = connectionId;
    this.serverSequence = 0;
    if (this.wanted !== 'first') {
      this.listener.onReconnect();
    }
  }

  private failed() {
    if (this.connectFailCount <= 1) {
      logError('websocket error', 'server', this.serverUrl);
    }
  }

  private closed({code, reason}: SocketClosing) {
    this.invalidate();
    this.endFirst();
    if (code === TLS_HANDSHAKE_FAILED) {
      logDebug('websocket did not connect', this.url, reason);
      this.listener.onClose();
      return;
    }
    if (this.connectFailCount === 0) {
      logInfo('websocket closed', this.url);
    }
    this.connectFailCount += 1;
    if (this.wanted !== 'none') {
      if (this.connectFailCount > QUICK_RETRIES) {
        this.doubtIfUnheard();
      }
      const reconnect = () => startDetached(this.initialize(), 'Reconnecting the websocket');
      this.retryTimer = startBackgroundTimer(this.retryDelay(), reconnect);
      this.tellSilence();
    }
    this.listener.onClose();
  }

  private retryDelay(): number {
    const longest = this.line === 'doubted' ? NEWS_PAUSE.most : MAX_RETRY_DELAY;
    return this.connectFailCount <= QUICK_RETRIES
      ? RETRY_DELAY
      : Math.min(RETRY_DELAY * this.connectFailCount, longest);
  }

  private tellSilence() {
    if (this.line === 'doubted' && preciseNow() - this.silenceToldAt >= NEWS_PAUSE.least) {
      this.silenceToldAt = preciseNow();
      this.listener.onSilence();
    }
  }

  /** From now on events may be missed. */
  private endFirst() {
    if (this.wanted === 'first') {
      this.wanted = 'later';
    }
  }

  private clearTimers() {
    this.retryTimer?.cancel();
    this.heartbeat.stop();
  }
}
