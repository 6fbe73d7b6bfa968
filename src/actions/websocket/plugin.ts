import {outdatePluginManifests} from '@/actions/remote/plugin';
import {AGENTS_PLUGIN_ID, APPS_PLUGIN_ID, CALLS_PLUGIN_ID, TACTORAS_PLUGIN_ID} from '@/constants/plugins';
import {WebsocketEvents} from '@/constants/websocket';
import {handleAgentsVersion} from '@/plugins/agents/reconnect';
import {refreshAppBindings} from '@/plugins/apps/bindings';
import {handleCallsReconnect} from '@/plugins/calls/reconnect';
import {handleTactorasVersion} from '@/plugins/tactoras/reconnect';
import type {WebSocketMessage} from '@/types/websocket';
import {ensureString} from '@/utils/type_tests';

import {parseField} from './parse_field';

/** A plugin was turned on or off, and may have come in another version. */
export async function handlePluginChanged(serverUrl: string, event: WebSocketMessage): Promise<void> {
  outdatePluginManifests(serverUrl);
  const manifest = parseField<{id?: unknown; version?: unknown}>(event, 'manifest');
  const version = event.event === WebsocketEvents.PLUGIN_ENABLED ? ensureString(manifest?.version) : '';
  switch (manifest?.id) {
    case AGENTS_PLUGIN_ID:
      await handleAgentsVersion(serverUrl, version);
      break;
    case APPS_PLUGIN_ID:
      await refreshAppBindings(serverUrl);
      break;
    case CALLS_PLUGIN_ID:
      await handleCallsReconnect(serverUrl);
      break;
    case TACTORAS_PLUGIN_ID:
      await handleTactorasVersion(serverUrl, version);
  }
}
