import {distinctUntilChanged, type Observable} from 'rxjs';

import type {RequestGroupLabel} from '@/client/rest/request_options';
import type {WebSocketClient} from '@/client/websocket/client';
import {setSocketClient, socketClients} from '@/client/websocket/registry';
import {SECOND} from '@/constants/durations';
import type {ServerCredential} from '@/database/credentials';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getActiveServerUrl} from '@/database/queries/servers';
import {appState, type AppStateName} from '@/platform/app_state';
import {device} from '@/platform/device';
import {network, type NetworkState} from '@/platform/network';
import {pageOrigin} from '@/platform/runtime';
import {startBackgroundTimer} from '@/platform/time';
import type {Subscription, Timer} from '@/platform/types';
import {startDetached} from '@/utils/detached';
import {logDebug, logError} from '@/utils/log';
import {createServerStore} from '@/utils/store';

import {ServerConnection, type WebsocketState} from './connection';
import {isInCall} from './slots';

type Credential = Pick<ServerCredential, 'serverUrl' | 'token' | 'preauthSecret'>;

const STAGGER_STEP = 5 * SECOND;
const BACKGROUND_CLOSE_DELAY = 15 * SECOND;
const NO_NETWORK = 'none';
const RECONNECT_LABEL = 'WebSocket Reconnect';

/** A hidden page tells of mentions in its title, and its user is still at work. A phone's app gets pushes instead. */
const isNeededBehind = () => pageOrigin !== undefined || isInCall();

/** Owns the sockets of all servers, and keeps them open while there is a network and the app is in front or needed. */
class WebsocketManagerSingleton {
  private readonly connections = new Map<string, ServerConnection>();
  private readonly states = createServerStore<WebsocketState>('not_connected');
  private subscriptions: Subscription[] = [];
  private backgroundTimer?: Timer;
  private isActive = appState.current() === 'active';
  private netConnected = false;
  private netType = NO_NETWORK;

  /** Makes the clients, and starts to follow the app's state and the network. Opens nothing. */
  async init(credentials: readonly Credential[]): Promise<void> {
    logDebug('WebsocketManager: Initializing');
    ({isConnected: this.netConnected, type: this.netType} = await network.read());
    await Promise.all(credentials.map((credential) => this.restoreClient(credential)));

    this.isActive = appState.current() === 'active';
    this.subscriptions.forEach((subscription) => subscription.remove());
    this.subscriptions = [
      appState.onChange((state) => this.onAppStateChange(state)),
      network.onChange((state) => this.onNetStateChange(state)),
    ];
  }

  /** Replaces the server's client. Opens nothing. */
  async createClient(serverUrl: string, token: string, preauthSecret?: string): Promise<WebSocketClient> {
    // Another call may have made a client while this one was waiting.
    while (this.connections.has(serverUrl)) {
      await this.invalidateClient(serverUrl);
    }
    const {set: publish} = this.states.of(serverUrl);
    const connection = new ServerConnection(serverUrl, token, preauthSecret, publish);
    // Until the socket has been tried, nobody can say that the server is out of reach.
    publish('connecting');
    this.connections.set(serverUrl, connection);
    setSocketClient(serverUrl, connection.client);
    return connection.client;
  }

  async invalidateClient(serverUrl: string): Promise<void> {
    const connection = this.connections.get(serverUrl);
    this.connections.delete(serverUrl);
    setSocketClient(serverUrl);
    await connection?.end();
  }

  /** Opens the server's socket. Resolves when the client's first synchronisation has ended. */
  async initializeClient(serverUrl: string, groupLabel: RequestGroupLabel = RECONNECT_LABEL): Promise<void> {
    await this.connections.get(serverUrl)?.open(groupLabel);
  }

  /** The active server at once, the others one after another. Waits for none of them. */
  async openAll(groupLabel: RequestGroupLabel = RECONNECT_LABEL): Promise<void> {
    const activeUrl = await getActiveServerUrl();
    startDetached(this.initializeClient(activeUrl, groupLabel), 'Opening the websocket');
    [...this.connections]
      .filter(([serverUrl]) => serverUrl !== activeUrl)
      .forEach(([, connection], index) => connection.openAfter(STAGGER_STEP * (index + 1), groupLabel));
  }

  closeAll(): void {
    this.connections.forEach((connection) => connection.close());
  }

  getClient(serverUrl: string): WebSocketClient | undefined {
    return socketClients.get(serverUrl);
  }

  isConnected(serverUrl: string): boolean {
    return this.getClient(serverUrl)?.isConnected() ?? false;
  }

  /** The state is "connected" when the socket has opened, even if no synchronisation has ended yet. */
  observeWebsocketState(serverUrl: string): Observable<WebsocketState> {
    return this.states.of(serverUrl).observe().pipe(distinctUntilChanged());
  }

  /** Call this when a call ends, which may have kept the sockets open in the background. */
  scheduleBackgroundCloseIfNeeded(): void {
    if (this.isActive) {
      return;
    }
    this.backgroundTimer ??= startBackgroundTimer(BACKGROUND_CLOSE_DELAY, () => {
      this.backgroundTimer = undefined;
      if (!isNeededBehind()) {
        this.closeAll();
      }
    });
  }

  private async restoreClient({serverUrl, token, preauthSecret}: Credential) {
    try {
      getServerDatabaseAndOperator(serverUrl);
      await this.createClient(serverUrl, token, preauthSecret);
    } catch (error) {
      logError('WebsocketManager init error', error);
    }
  }

  private onAppStateChange(state: AppStateName) {
    const isActive = state === 'active';
    if (!device.isMainActivity() || isActive === this.isActive) {
      return;
    }
    this.isActive = isActive;
    this.backgroundTimer?.cancel();
    this.backgroundTimer = undefined;
    this.scheduleBackgroundCloseIfNeeded();
    this.handleStateChange();
    if (isActive) {
      // A connection can have died without a word while the device slept.
      this.connections.forEach(({client}) => client.probe());
    }
  }

  private onNetStateChange({isConnected, type}: NetworkState) {
    if (isConnected === this.netConnected && type === this.netType) {
      return;
    }

    // Sockets do not survive a change of network, but without this it would take a ping to notice.
    const hasSwitched = type !== this.netType && this.netType !== NO_NETWORK;
    if (!isConnected || hasSwitched) {
      this.closeAll();
    }
    this.netConnected = isConnected;
    this.netType = type;
    this.handleStateChange();
  }

  private handleStateChange() {
    this.connections.forEach((connection) => connection.cancelOpening());
    if ((this.isActive || isNeededBehind()) && this.netConnected) {
      startDetached(this.openAll(), 'Opening the websockets');
    }
  }
}

export const WebsocketManager = new WebsocketManagerSingleton();
