import {HEADER_X_TAVRINELLE_PREAUTH_SECRET} from '@/constants/headers';
import {findServerDatabase} from '@/database/manager/open_databases';
import {getConfigValue} from '@/database/queries/config';
import {logDebug, logWarning} from '@/utils/log';
import {hasReliableWebsocket} from '@/utils/server_version';

type Endpoint = {
  url: string;
  origin: string;
  /** Whether the server can resume a lost connection. */
  isReliable: boolean;
};

const ORIGIN = /^(?:https?|wss?):(?:\/\/)?[^/]+/;

/** The address of the server's websocket, by the stored configuration. */
export async function getEndpoint(serverUrl: string): Promise<Endpoint | undefined> {
  const database = findServerDatabase(serverUrl);
  if (!database) {
    return undefined;
  }
  const [websocketUrl, version, enableReliable] = await Promise.all(
    ['WebsocketURL', 'Version', 'EnableReliableWebSockets'].map((key) => getConfigValue(database, key)),
  );
  const url = `${websocketUrl || serverUrl}/api/v4/websocket`;
  const origin = ORIGIN.exec(url)?.[0];
  if (!origin) {
    logWarning(`websocket failed to parse origin from ${url}`);
    return undefined;
  }
  return {url: url.replace(/^http/, 'ws'), origin, isReliable: hasReliableWebsocket(version, enableReliable)};
}

export function connectionHeaders(serverUrl: string, origin: string, token: string, preauthSecret?: string) {
  const headers: Record<string, string> = {origin, Authorization: `Bearer ${token}`};
  if (preauthSecret) {
    headers[HEADER_X_TAVRINELLE_PREAUTH_SECRET] = preauthSecret;
    logDebug('WebSocket: Added shared password header for', serverUrl);
  }
  return headers;
}
