import {setSystemValue} from '@/actions/local/system';
import {fetchPluginManifest} from '@/actions/remote/plugin';
import {AGENTS_PLUGIN_ID} from '@/constants/plugins';

import {fetchAgents} from './agent_list';
import {checkIsAgentsPluginEnabled} from './config';
import {outdateConversations} from './conversation';
import {streamingStore} from './streaming';

/** Events were missed, so streamed answers are dropped. The stored posts and newly fetched conversations show. */
export async function handleAgentsReconnect(serverUrl: string): Promise<void> {
  streamingStore.removeServer(serverUrl);
  outdateConversations(serverUrl);
  await Promise.all([updateAgentsVersion(serverUrl), fetchAgents(serverUrl), checkIsAgentsPluginEnabled(serverUrl)]);
}

/** `version` is empty for a server without the plugin. */
export async function handleAgentsVersion(serverUrl: string, version: string): Promise<void> {
  if (version) {
    // While the plugin was off, no conversation could be fetched.
    outdateConversations(serverUrl);
  }
  await Promise.all([setAgentsVersion(serverUrl, version), fetchAgents(serverUrl)]);
}

async function updateAgentsVersion(serverUrl: string) {
  const result = await fetchPluginManifest(serverUrl, AGENTS_PLUGIN_ID);
  return 'error' in result ? result : setAgentsVersion(serverUrl, result.manifest?.version ?? '');
}

function setAgentsVersion(serverUrl: string, version: string) {
  return setSystemValue(serverUrl, 'AGENTS_VERSION', version);
}
