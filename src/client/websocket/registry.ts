import {createServerStore} from '@/utils/store';

import type {WebSocketClient} from './client';

const clients = createServerStore<WebSocketClient | undefined>(undefined);

/** The socket client of each server, for code that stands below the websocket manager. */
export const socketClients = {get: (serverUrl: string) => clients.of(serverUrl).get()};

/** For the websocket manager alone. */
export function setSocketClient(serverUrl: string, client?: WebSocketClient): void {
  clients.of(serverUrl).set(client);
}

/** Sent with a change, it spares this device the event about it. */
export function connectionIdOf(serverUrl: string): string | undefined {
  return socketClients.get(serverUrl)?.getConnectionId();
}
