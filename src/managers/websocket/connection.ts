import {setCurrentUserStatus} from '@/actions/local/status';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {type SocketListener, WebSocketClient} from '@/client/websocket/client';
import {General} from '@/constants/general';
import type {WebSocketMessage} from '@/types/websocket';
import {startDetached} from '@/utils/detached';

import {stopSynchronisingAgain, synchroniseAgain} from './resync';
import {onFirstConnect, onReconnect, onResume, onSocketEvent} from './slots';
import {startPeriodicStatusUpdates, stopPeriodicStatusUpdates} from './status_poll';

export type WebsocketState = 'connected' | 'connecting' | 'not_connected';

/** One server's socket client with what follows from its ups and downs: the state shown, statuses, synchronisation. */
export class ServerConnection implements SocketListener {
  readonly client: WebSocketClient;
  private firstSync?: Promise<void>;
  private hasSynchronised = false;
  private isEnded = false;
  private openTimer?: ReturnType<typeof setTimeout>;

  constructor(
    private readonly serverUrl: string,
    token: string,
    preauthSecret: string | undefined,
    private readonly publish: (state: WebsocketState) => void,
  ) {
    this.client = new WebSocketClient(serverUrl, token, preauthSecret, this);
  }

  /** The first opening synchronises beside the attempt, not after it, and resolves when that has ended. */
  async open(groupLabel: RequestGroupLabel): Promise<void> {
    this.cancelOpening();
    if (this.client.isConnected()) {
      return;
    }
    startDetached(this.client.initialize(!this.firstSync), 'Opening the websocket');
    this.firstSync ??= this.followSync(onFirstConnect(this.serverUrl, groupLabel));
    await this.firstSync;
  }

  openAfter(ms: number, groupLabel: RequestGroupLabel): void {
    this.cancelOpening();
    if (!this.client.isConnected()) {
      this.publish('connecting');
      this.openTimer = setTimeout(() => startDetached(this.open(groupLabel), 'Opening the websocket'), ms);
    }
  }

  cancelOpening(): void {
    clearTimeout(this.openTimer);
  }

  close(): void {
    this.cancelOpening();
    this.client.close({stop: true});
    this.publish('not_connected');
  }

  /** Closes for good. The user's status stays: another client may be about to take this one's place. */
  async end(): Promise<void> {
    this.isEnded = true;
    stopSynchronisingAgain(this.serverUrl);
    stopPeriodicStatusUpdates(this.serverUrl);
    this.close();
    await this.client.waitForClose();
  }

  onFirstConnect(): void {
    this.connected();
    if (this.hasSynchronised) {
      // What was written between the end of that run and this opening has reached neither.
      this.resume();
    }
  }

  onReconnect(): void {
    this.connected();
    startDetached(this.followSync(onReconnect(this.serverUrl)), 'Synchronising after a gap');
  }

  onReliableReconnect(): void {
    // The close has stored the user as offline, and no synchronisation may follow to put that right.
    this.connected({withOwnStatus: true});
    this.resume();
  }

  onSilence(): void {
    startDetached(this.followSync(onReconnect(this.serverUrl)), 'Synchronising without a websocket');
  }

  onEvent(event: WebSocketMessage): void {
    onSocketEvent(this.serverUrl, event);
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

  /** Events tell only of new messages: a channel that was opened while the line was down has not got its old ones. */
  private resume() {
    const catchUp = async () => {
      if (await onResume(this.serverUrl)) {
        this.client.startAfresh();
      }
    };
    startDetached(catchUp(), 'Catching up after a gap');
  }

  private async followSync(sync: Promise<unknown>) {
    const error = await sync;
    this.hasSynchronised = true;
    if (error && !this.isEnded) {
      synchroniseAgain(this.serverUrl);
    }
  }
}
