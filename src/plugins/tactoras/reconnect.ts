import {fetchPluginManifest} from '@/actions/remote/plugin';
import {TACTORAS_PLUGIN_ID} from '@/constants/plugins';

import {setTactorasVersion} from './plugin_version';
import {fetchFirstRuns} from './sync';

/** The server may have gained or lost the plugin. `useFollowedRuns` updates the runs where they are shown. */
export async function handleTactoraReconnect(serverUrl: string): Promise<void> {
  const result = await fetchPluginManifest(serverUrl, TACTORAS_PLUGIN_ID);
  if (!('error' in result)) {
    await handleTactorasVersion(serverUrl, result.manifest?.version ?? '');
  }
}

/** `version` is empty for a server without the plugin. */
export async function handleTactorasVersion(serverUrl: string, version: string): Promise<void> {
  if (!('error' in (await setTactorasVersion(serverUrl, version)))) {
    await fetchFirstRuns(serverUrl);
  }
}
