import {type ActionResult, localAction, requestAction} from '@/actions/frame';
import {cancelSessionNotification} from '@/actions/local/session_notification';
import {setSystemValue} from '@/actions/local/system';
import {SYSTEM_IDENTIFIERS} from '@/constants/database';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getDeviceToken} from '@/database/queries/global';
import {getServerDisplayName} from '@/database/queries/servers';
import {getExpiredSession} from '@/database/queries/system';
import {getCurrentUser} from '@/database/queries/user';
import {scheduleExpiredNotification} from '@/managers/notifications/session_expiry';
import {device} from '@/platform/device';
import {getCSRFFromCookie} from '@/platform/http';
import type {RawSession} from '@/types/session';
import {logError} from '@/utils/log';

/** Schedules a notice for the time at which this device's session expires, in place of an earlier one. */
export function scheduleSessionNotification(serverUrl: string): Promise<ActionResult> {
  return localAction(
    'scheduleSessionNotification',
    serverUrl,
    async ({database}) => {
      const session = await findSession(serverUrl, await fetchSessions(serverUrl));
      if (!session) {
        return {};
      }
      await cancelSessionNotification(serverUrl);
      const [name, user] = await Promise.all([getServerDisplayName(serverUrl), getCurrentUser(database)]);
      const notificationId = String(scheduleExpiredNotification(serverUrl, session, name, user?.locale));
      const expiration = {id: session.id, notificationId, expiresAt: session.expires_at};
      return setSystemValue(serverUrl, SYSTEM_IDENTIFIERS.SESSION_EXPIRATION, expiration);
    },
    {logText: 'scheduleExpiredNotification'},
  );
}

async function fetchSessions(serverUrl: string): Promise<RawSession[]> {
  const result = await requestAction('fetchSessions', serverUrl, async (client) => ({
    sessions: await client.getSessions('me'),
  }));
  return 'error' in result ? [] : result.sessions;
}

/** The server does not tell which session is this device's. The signs are tried in order, the most reliable first. */
export async function findSession(serverUrl: string, sessions: RawSession[]): Promise<RawSession | undefined> {
  try {
    const [stored, deviceToken, csrf] = await Promise.all([
      getExpiredSession(getServerDatabaseAndOperator(serverUrl).database),
      getDeviceToken(),
      getCSRFFromCookie(serverUrl),
    ]);
    return (
      sessions.find(({id}) => id === stored?.id) ??
      sessions.find(({device_id}) => deviceToken && device_id === deviceToken) ??
      sessions.find(({props}) => csrf && props?.csrf === csrf) ??
      sessions.find(({props}) => props?.os?.toLowerCase() === device.platform)
    );
  } catch (error) {
    logError('findSession', error);
    return undefined;
  }
}
