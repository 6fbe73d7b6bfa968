import {createServerStore} from '@/utils/store';

import type {WebSocketClient} from './client';

const clients = createServerStore<WebSocketClient | undefined>(undefined);

/** The socket client of each server, for code that the websocket manager itself depends on. */
export const socketClients = {get: (serverUrl: string) => clients.of(serverUrl).get()};

/** Only the websocket manager may call this. */
export function setSocketClient(serverUrl: string, client?: WebSocketClient): void {
  clients.of(serverUrl).set(client);
}

/** Send this id with a change, and the server sends this device no event about it. */
export function connectionIdOf(serverUrl: string): string | undefined {
  return socketClients.get(serverUrl)?.getConnectionId();
}
