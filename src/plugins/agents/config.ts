import {requestAction} from '@/actions/frame';
import {createServerStore} from '@/utils/store';

const configs = createServerStore({pluginEnabled: false});

/** `pluginEnabled` tells whether the server's agents can be asked about a channel. */
export function useAgentsConfig(serverUrl: string): {pluginEnabled: boolean} {
  return configs.of(serverUrl).useValue();
}

export function checkIsAgentsPluginEnabled(serverUrl: string) {
  return requestAction(
    'checkIsAgentsPluginEnabled',
    serverUrl,
    async (client) => {
      const {available} = await client.getAgentsStatus();
      configs.of(serverUrl).set({pluginEnabled: available === true});
      return {};
    },
    {logoutCheck: 'off'},
  );
}
