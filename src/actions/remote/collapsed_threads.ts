import {type ActionResult} from '@/actions/frame';
import {socketClients} from '@/client/websocket/registry';
import {Events} from '@/constants/events';
import {Preferences} from '@/constants/preference';
import {getIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {isActiveServer} from '@/database/queries/servers';
import type {Database} from '@/database/records/database';
import {events} from '@/platform/events';
import {preciseNow} from '@/platform/time';
import {startDetached} from '@/utils/detached';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {logError} from '@/utils/log';

import {fillChannelPane} from './channel_switch';
import {saveOwnPreference} from './preference';
import {refetchCrossedPreferences} from './sync/crossed_events';
import {handleReconnect} from './sync/reconnect';
import {truncateCrtRelatedTables} from './sync/truncate';

export async function saveCollapsedThreads(serverUrl: string, isOn: boolean): Promise<ActionResult> {
  // The server's event about this very change must not start a second switch-over.
  EphemeralStore.setEnablingCRT(serverUrl, true);
  const result = await saveOwnPreference(serverUrl, {
    category: Preferences.CATEGORIES.DISPLAY_SETTINGS,
    name: Preferences.COLLAPSED_REPLY_THREADS,
    value: isOn ? Preferences.COLLAPSED_REPLY_THREADS_ON : Preferences.COLLAPSED_REPLY_THREADS_OFF,
  });
  if ('error' in result) {
    EphemeralStore.setEnablingCRT(serverUrl, false);
    return result;
  }
  await handleCRTToggled(serverUrl);
  return {};
}

/**
 * Stores settings or preferences. If this switches collapsed threads on or off, their data is fetched anew. The mode in
 * force decides, since the server may overrule the user's preference.
 */
export async function storeAndFollowCRT(serverUrl: string, database: Database, store: () => Promise<unknown>) {
  const wasEnabled = await getIsCRTEnabled(database);
  await store();
  if (wasEnabled !== (await getIsCRTEnabled(database))) {
    startDetached(handleCRTToggled(serverUrl), 'handleCRTToggled');
  }
}

/** Deletes what was stored under the other setting of collapsed threads, and fetches it anew. */
export async function handleCRTToggled(serverUrl: string): Promise<void> {
  const startedAt = preciseNow();
  try {
    const isShown = await isActiveServer(serverUrl);
    await truncateCrtRelatedTables(serverUrl);
    if (await handleReconnect(serverUrl)) {
      // The tables are empty by now. A new connection goes on synchronising until it succeeds.
      socketClients.get(serverUrl)?.startAfresh();
    }
    EphemeralStore.setEnablingCRT(serverUrl, false);
    // Until now, events of preferences were dropped.
    startDetached(refetchCrossedPreferences(serverUrl, startedAt), 'Fetching the preferences that changed meanwhile');
    events.emit(Events.CRT_TOGGLED, isShown);
    // On a tablet, the list of threads may have been open beside the channel list.
    await fillChannelPane(serverUrl);
  } catch (error) {
    EphemeralStore.setEnablingCRT(serverUrl, false);
    logError('Failed handleCRTToggled', error);
  }
}
