import type {WebSocketClient} from './client';

/** The socket client of each server, for code that stands below the websocket manager. Only that one changes it. */
export const socketClients = new Map<string, WebSocketClient>();

/** Sent with a change, it spares this device the event about it. */
export function connectionIdOf(serverUrl: string): string | undefined {
  return socketClients.get(serverUrl)?.getConnectionId();
}
