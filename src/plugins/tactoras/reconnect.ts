import {fetchPluginManifest} from '@/actions/remote/plugin';
import {TACTORAS_PLUGIN_ID} from '@/constants/plugins';

import {setTactorasVersion} from './plugin_version';
import {fetchFirstRuns} from './sync';

/** The server may have gained or lost the plugin. `useFollowedRuns` updates the runs where they are shown. */
export async function handleTactoraReconnect(serverUrl: string): Promise<void> {
  const result = await fetchPluginManifest(serverUrl, TACTORAS_PLUGIN_ID);
  if (!('error' in result) && !('error' in (await setTactorasVersion(serverUrl, result.manifest?.version ?? '')))) {
    await fetchFirstRuns(serverUrl);
  }
}
