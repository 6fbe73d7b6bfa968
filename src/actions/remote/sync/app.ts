import {type ActionResult, localAction} from '@/actions/frame';
import {prepareCommonSystemValues, setLastServerVersionCheck} from '@/actions/local/system';
import {refetchCurrentUser} from '@/actions/remote/current_user';
import {openDatabases} from '@/database/manager/open_databases';
import {getCurrentUserId} from '@/database/queries/system';
import {PerformanceMetricsManager} from '@/managers/performance_metrics';
import {WebsocketManager} from '@/managers/websocket/manager';
import {startDetached} from '@/utils/detached';

import {verifyPushProxy} from './device_session';

/** Runs when the app starts. It only opens the sockets: the first connection of each fetches that server's data. */
export function appEntry(serverUrl: string): Promise<ActionResult> {
  return localAction(
    'appEntry',
    serverUrl,
    async ({database, operator}) => {
      PerformanceMetricsManager.startTimeToInteraction();
      if (openDatabases.serverDatabases.size === 1) {
        await setLastServerVersionCheck(serverUrl, {reset: true});
      }
      const models = await prepareCommonSystemValues(operator, {lastUnreadChannelId: ''});
      // If this fails, the app starts all the same. A channel then merely stays among the unread ones.
      await operator.batchRecords(models, 'appEntry').catch(() => undefined);

      if (!(await getCurrentUserId(database)) && 'error' in (await refetchCurrentUser(serverUrl))) {
        throw new Error('appEntry: failed to seed current user');
      }
      startDetached(WebsocketManager.openAll('Cold Start'), 'Opening the sockets');
      startDetached(verifyPushProxy(serverUrl), 'Verifying the push proxy');
      return {};
    },
    {logText: `appEntry ${serverUrl}`},
  );
}
