import {type ActionResult, requestAction} from '@/actions/frame';
import type {PluginManifest} from '@/client/rest/plugin';
import {orSynchronise} from '@/managers/websocket/resync';
import {perServer} from '@/utils/per_server';

type Answer = Promise<ActionResult<{manifests: PluginManifest[]}>>;

/** After a gap in the events all plugins ask at once, and share one answer. */
const requests = perServer((): {answer?: Answer} => ({}));

/** Call this when a plugin was turned on or off. Answers that are still on their way may not know that. */
export function outdatePluginManifests(serverUrl: string): void {
  requests.remove(serverUrl);
}

/** Finds no manifest for a plugin that the server lacks, or that is turned off. */
export async function fetchPluginManifest(
  serverUrl: string,
  pluginId: string,
): Promise<ActionResult<{manifest?: PluginManifest}>> {
  const request = requests.get(serverUrl);
  request.answer ??= fetchPluginManifests(serverUrl).finally(() => {
    request.answer = undefined;
  });
  const result = await request.answer;
  if (request !== requests.get(serverUrl)) {
    return fetchPluginManifest(serverUrl, pluginId);
  }
  return 'error' in result ? result : {manifest: result.manifests.find(({id}) => id === pluginId)};
}

function fetchPluginManifests(serverUrl: string): Answer {
  return requestAction('fetchPluginManifests', serverUrl, async (client) => ({
    // A synchronisation does not wait for this. It would count as done, though no plugin has learnt what it missed.
    manifests: await orSynchronise(serverUrl, () => client.getPluginsManifests()),
  }));
}
