import {parseField} from '@/actions/websocket/parse_field';
import {TACTORAS_PLUGIN_ID} from '@/constants/plugins';
import {WebsocketEvents} from '@/constants/websocket';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import type {RawTactoraRun} from '@/types/tactora';
import type {WebSocketMessage} from '@/types/websocket';
import {ensureString, isRecord} from '@/utils/type_tests';

import {isFollowed} from './followed';
import {setTactorasVersion} from './plugin_version';
import {storeRunChange, type RunChange} from './run_change';
import {inTurn, storeRuns} from './storing';

const RUN_CREATED = `custom_${TACTORAS_PLUGIN_ID}_tactora_run_created`;
const RUN_UPDATED = `custom_${TACTORAS_PLUGIN_ID}_tactora_run_updated`;
const RUN_UPDATED_INCREMENTAL = `custom_${TACTORAS_PLUGIN_ID}_tactora_run_updated_incremental`;

type PluginManifest = {id?: unknown; version?: unknown};

export async function handleTactoraEvents(serverUrl: string, event: WebSocketMessage): Promise<void> {
  switch (event.event) {
    case WebsocketEvents.PLUGIN_ENABLED:
    case WebsocketEvents.PLUGIN_DISABLED: {
      const manifest = parseField<PluginManifest>(event, 'manifest');
      if (manifest?.id === TACTORAS_PLUGIN_ID) {
        const isEnabled = event.event === WebsocketEvents.PLUGIN_ENABLED;
        await setTactorasVersion(serverUrl, isEnabled ? ensureString(manifest.version) : '');
      }
      break;
    }
    case RUN_CREATED:
      return storeRun(serverUrl, parseField<{tactora_run?: RawTactoraRun}>(event, 'payload')?.tactora_run);
    case RUN_UPDATED:
      return storeRun(serverUrl, parseField<RawTactoraRun>(event, 'payload'));
    case RUN_UPDATED_INCREMENTAL: {
      const change = parseField<RunChange>(event, 'payload');
      if (isRecord(change?.changed_fields)) {
        await inTurn(serverUrl, () => storeRunChange(serverUrl, change));
      }
    }
  }
}

/** What other channels miss by this, they fetch once they are shown. */
async function storeRun(serverUrl: string, run?: RawTactoraRun) {
  if (isRecord(run)) {
    await inTurn(serverUrl, async () => {
      if (isFollowed(serverUrl, run.channel_id)) {
        await storeRuns(getServerDatabaseAndOperator(serverUrl).operator, [run]);
      }
    });
  }
}
