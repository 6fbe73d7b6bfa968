import {requestAction, orThrow} from '@/actions/frame';
import {TACTORAS_PLUGIN_ID} from '@/constants/plugins';

import {setTactorasVersion} from './plugin_version';
import {fetchFirstRuns} from './sync';

/** The plugin may have come or gone. Its runs catch up where they are shown: see `useFollowedRuns`. */
export async function handleTactoraReconnect(serverUrl: string): Promise<void> {
  await requestAction('handleTactoraReconnect', serverUrl, async (client) => {
    const manifests = await client.getPluginsManifests();
    const version = manifests.find(({id}) => id === TACTORAS_PLUGIN_ID)?.version ?? '';
    orThrow(await setTactorasVersion(serverUrl, version));
    return orThrow(await fetchFirstRuns(serverUrl));
  });
}
