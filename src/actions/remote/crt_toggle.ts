import {socketClients} from '@/client/websocket/registry';
import {Events} from '@/constants/events';
import {DatabaseManager} from '@/database/manager';
import {events} from '@/platform/events';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {logError} from '@/utils/log';

import {handleReconnect} from './entry/reconnect';
import {truncateCrtRelatedTables} from './entry/truncate';

/** What was stored under the other setting of collapsed threads is of no use: it is fetched anew. */
export async function handleCRTToggled(serverUrl: string): Promise<void> {
  try {
    const isActiveServer = (await DatabaseManager.getActiveServerUrl()) === serverUrl;
    await truncateCrtRelatedTables(serverUrl);
    if (await handleReconnect(serverUrl)) {
      // The tables are empty by now. A new connection synchronises until that has worked.
      socketClients.get(serverUrl)?.startAfresh();
    }
    EphemeralStore.setEnablingCRT(false);
    events.emit(Events.CRT_TOGGLED, isActiveServer);
  } catch (error) {
    EphemeralStore.setEnablingCRT(false);
    logError('Failed handleCRTToggled', error);
  }
}
