import {setCurrentUserStatus} from '@/actions/local/status';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {type SocketListener, WebSocketClient} from '@/client/websocket/client';
import {SECOND} from '@/constants/durations';
import {General} from '@/constants/general';
import {preciseNow, startBackgroundTimer} from '@/platform/time';
import type {Timer} from '@/platform/types';
import type {WebSocketMessage} from '@/types/websocket';
import {startDetached} from '@/utils/detached';
import {pauseAfter} from '@/utils/promises';

import {stopSynchronisingAgain, synchroniseAgain} from './resync';
import {handleFirstConnect, handleReconnect, handleResumption, handleWebSocketEvent} from './slots';
import {startPeriodicStatusUpdates, stopPeriodicStatusUpdates} from './status_poll';

/**
 * The server's other synchronisations wait at most this long for the first one, which can hang for more than a minute
 * on a line that was dead at the start.
 */
const LONGEST_HEAD_START_MS = 15 * SECOND;

export type WebsocketState = 'connected' | 'connecting' | 'not_connected';

/** One server's socket client, and what has to follow its state: the display, statuses and synchronisation. */
export class ServerConnection implements SocketListener {
  readonly client: WebSocketClient;
  private firstSync?: Promise<void>;
  /** Another synchronisation would hold up the first one, for which the user waits. */
  private othersWaitUntil = 0;
  private isEnded = false;
  private openTimer?: Timer;
  private newsFailures = 0;
  private nextNewsAt = 0;

  constructor(
    private readonly serverUrl: string,
    token: string,
    preauthSecret: string | undefined,
    private readonly publish: (state: WebsocketState) => void,
  ) {
    this.client = new WebSocketClient(serverUrl, token, preauthSecret, this);
  }

  /** The first time, a synchronisation runs while the socket opens. This resolves when that has ended. */
  async open(groupLabel: RequestGroupLabel): Promise<void> {
    this.cancelOpening();
    if (this.client.isConnected()) {
      return;
    }
    startDetached(this.client.initialize(!this.firstSync), 'Opening the websocket');
    if (!this.firstSync) {
      this.othersWaitUntil = preciseNow() + LONGEST_HEAD_START_MS;
      this.firstSync = this.followSync(handleFirstConnect(this.serverUrl, groupLabel)).finally(() => {
        this.othersWaitUntil = 0;
      });
    }
    await this.firstSync;
  }

  openAfter(ms: number, groupLabel: RequestGroupLabel): void {
    this.cancelOpening();
    if (!this.client.isConnected()) {
      this.publish('connecting');
      this.openTimer = startBackgroundTimer(ms, () => startDetached(this.open(groupLabel), 'Opening the websocket'));
    }
  }

  cancelOpening(): void {
    this.openTimer?.cancel();
  }

  close(): void {
    this.cancelOpening();
    this.client.close();
    this.publish('not_connected');
  }

  /** Closes for good. Does not change the user's status, because another client may be about to replace this one. */
  async end(): Promise<void> {
    this.isEnded = true;
    stopSynchronisingAgain(this.serverUrl);
    stopPeriodicStatusUpdates(this.serverUrl);
    this.close();
    await this.client.waitForClose();
  }

  onFirstConnect(): void {
    this.connected();
  }

  onReconnect(): void {
    this.connected();
    if (preciseNow() >= this.othersWaitUntil) {
      startDetached(this.followSync(handleReconnect(this.serverUrl)), 'Synchronising after a gap');
    } else {
      synchroniseAgain(this.serverUrl);
    }
  }

  onReliableReconnect(): void {
    // When the socket closed, the user was stored as offline. No synchronisation follows that would correct this.
    this.connected({withOwnStatus: true});
    // A channel that was opened during the gap may lack older posts, which no event brings.
    startDetached(this.followSync(handleResumption(this.serverUrl)), 'Catching up after a gap');
  }

  onSilence(): void {
    if (preciseNow() >= this.nextNewsAt) {
      startDetached(this.fetchNews(), 'Synchronising without a websocket');
    }
  }

  onEvent(event: WebSocketMessage): void {
    handleWebSocketEvent(this.serverUrl, event);
  }

  onClose(): void {
    if (!this.isEnded) {
      this.publish('not_connected');
      stopPeriodicStatusUpdates(this.serverUrl);
      startDetached(setCurrentUserStatus(this.serverUrl, General.OFFLINE), 'Storing the offline status');
    }
  }

  private connected({withOwnStatus = false} = {}) {
    startPeriodicStatusUpdates(this.serverUrl, withOwnStatus);
    this.publish('connected');
  }

  /**
   * Synchronises without a socket. A server that does not answer requests either, such as while it is down, is asked
   * more and more rarely.
   */
  private async fetchNews() {
    const error = await handleReconnect(this.serverUrl);
    this.newsFailures = error ? this.newsFailures + 1 : 0;
    this.nextNewsAt = error ? preciseNow() + pauseAfter(this.newsFailures) : 0;
  }

  private async followSync(sync: Promise<unknown>) {
    const error = await sync;
    if (error && !this.isEnded) {
      synchroniseAgain(this.serverUrl);
    }
  }
}
