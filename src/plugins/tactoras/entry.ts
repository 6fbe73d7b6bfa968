import {fetchPluginManifest} from '@/actions/remote/plugin';
import {TACTORAS_PLUGIN_ID} from '@/constants/plugins';

import {setTactorasVersion} from './plugin_version';
import {fetchFirstRuns} from './sync';

/** The plugin may have come or gone. Its runs catch up where they are shown: see `useFollowedRuns`. */
export async function handleTactoraReconnect(serverUrl: string): Promise<void> {
  const result = await fetchPluginManifest(serverUrl, TACTORAS_PLUGIN_ID);
  if (!('error' in result) && !('error' in (await setTactorasVersion(serverUrl, result.manifest?.version ?? '')))) {
    await fetchFirstRuns(serverUrl);
  }
}
