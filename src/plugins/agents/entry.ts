import {orThrow, remoteAction} from '@/actions/frame';
import {setSystemValue} from '@/actions/local/system';
import {AGENTS_PLUGIN_ID} from '@/constants/plugins';
import {getSystemText} from '@/database/queries/system_value';

import {fetchAgents} from './agent_list';
import {outdateConversations} from './conversation';
import {streamingStore} from './streaming';

const KEY = 'AGENTS_VERSION';

/** Nobody has told meanwhile how the answers went on: the stored posts and new conversations do. */
export async function handleAgentsReconnect(serverUrl: string): Promise<void> {
  streamingStore.removeServer(serverUrl);
  outdateConversations(serverUrl);
  await Promise.all([updateAgentsVersion(serverUrl), fetchAgents(serverUrl)]);
}

function updateAgentsVersion(serverUrl: string) {
  return remoteAction('updateAgentsVersion', serverUrl, async ({client, database}) => {
    const manifests = await client.getPluginsManifests();
    const version = manifests.find(({id}) => id === AGENTS_PLUGIN_ID)?.version ?? '';
    if (version !== (await getSystemText(database, KEY))) {
      orThrow(await setAgentsVersion(serverUrl, version));
    }
    return {};
  });
}

/** An empty text stands for a plugin that is not there, or turned off. */
export function setAgentsVersion(serverUrl: string, version: string) {
  return setSystemValue(serverUrl, KEY, version);
}
