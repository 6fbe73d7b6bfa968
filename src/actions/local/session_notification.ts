import {type ActionResult, localAction, orThrow} from '@/actions/frame';
import {SYSTEM_IDENTIFIERS} from '@/constants/database';
import {getAllServerCredentials} from '@/database/credentials';
import {getExpiredSession} from '@/database/queries/system';
import {network} from '@/platform/network';
import {notifications} from '@/platform/notifications';

import {setSystemValue} from './system';

/** Withdraws the notice of the session's expiry. */
export function cancelSessionNotification(serverUrl: string): Promise<ActionResult> {
  return localAction(
    'cancelSessionNotification',
    serverUrl,
    async ({database}) => {
      const notificationId = (await getExpiredSession(database))?.notificationId;
      if (!notificationId) {
        return {};
      }
      notifications.cancel(parseInt(notificationId, 10));
      return orThrow(await setSystemValue(serverUrl, SYSTEM_IDENTIFIERS.SESSION_EXPIRATION, ''));
    },
    {logText: 'cancelSessionNotification'},
  );
}

/**
 * Cancels the notices that sessions expire. Without a network they stay, since no new ones could be scheduled. A local
 * server needs no internet.
 */
export async function cancelAllSessionNotifications(): Promise<void> {
  if ((await network.read()).isConnected) {
    const credentials = await getAllServerCredentials();
    await Promise.all(credentials.map(({serverUrl}) => cancelSessionNotification(serverUrl)));
  }
}
