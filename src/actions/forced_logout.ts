import {socketClients} from '@/client/websocket/registry';
import {Events} from '@/constants/events';
import {getServerCredentials} from '@/database/credentials';
import {findServerDatabase} from '@/database/manager/open_databases';
import {getCurrentUserId} from '@/database/queries/system';
import type {Database} from '@/database/records/database';
import {events} from '@/platform/events';
import {isErrorWithUrl, isUnauthorized} from '@/utils/errors';
import {createServerStore} from '@/utils/store';

/**
 * Servers that are being asked to end the session. When such a server refuses other requests, `logout` does the rest.
 */
export const ownLogouts = createServerStore(false);

/** Signs out locally when a request's failure says that the server has ended the session. Never throws. */
export async function forceLogoutIfNecessary(serverUrl: string, error: unknown): Promise<{logout: boolean}> {
  const database = findServerDatabase(serverUrl);
  const logout = Boolean(database && isSessionRefusal(error) && (await hasSession(serverUrl, database)));
  if (logout && !ownLogouts.of(serverUrl).get()) {
    logoutLocally(serverUrl, {isEndedByServer: true});
  }
  return {logout};
}

/**
 * Whether somebody is signed in. A database that lives in memory does not know its user at the start, but a token is
 * stored then.
 */
async function hasSession(serverUrl: string, database: Database): Promise<boolean> {
  return Boolean((await getCurrentUserId(database)) || (await getServerCredentials(serverUrl)));
}

/** The part of a logout that needs no server. The session manager hears the event and removes what is stored. */
export function logoutLocally(
  serverUrl: string,
  {removeServer = false, skipEvents = false, isEndedByServer = false} = {},
): void {
  socketClients.get(serverUrl)?.close();
  if (!skipEvents) {
    events.emit(Events.SERVER_LOGOUT, {serverUrl, removeServer, isEndedByServer});
  }
}

/** A refused sign-in has the same status, but there is no session yet that it could end. */
function isSessionRefusal(error: unknown): boolean {
  return isUnauthorized(error) && isErrorWithUrl(error) && !error.url.includes('/login');
}
