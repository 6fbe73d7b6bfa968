import {socketClients} from '@/client/websocket/registry';
import {Events} from '@/constants';
import {HTTP_UNAUTHORIZED} from '@/constants/network';
import {openDatabases} from '@/database/manager/open_databases';
import {getCurrentUserId} from '@/database/queries/system';
import {events} from '@/platform/events';
import {isErrorWithStatusCode, isErrorWithUrl} from '@/utils/errors';

/** Signs out locally when a request's failure says that the server has ended the session. Never throws. */
export async function forceLogoutIfNecessary(serverUrl: string, error: unknown): Promise<{logout: boolean}> {
  const database = openDatabases.servers.get(serverUrl)?.database;
  const logout = Boolean(database && isSessionRefusal(error) && (await getCurrentUserId(database)));
  if (logout) {
    logoutLocally(serverUrl);
  }
  return {logout};
}

/** The half of a logout that needs no server. The session manager hears the event and removes what is stored. */
export function logoutLocally(serverUrl: string, {removeServer = false, skipEvents = false} = {}): void {
  socketClients.get(serverUrl)?.close(true);
  if (!skipEvents) {
    events.emit(Events.SERVER_LOGOUT, {serverUrl, removeServer});
  }
}

/** A refused sign-in has the same status, and ends nothing. */
function isSessionRefusal(error: unknown): boolean {
  const isUnauthorized = isErrorWithStatusCode(error) && error.status_code === HTTP_UNAUTHORIZED;
  return isUnauthorized && isErrorWithUrl(error) && !error.url.includes('/login');
}
