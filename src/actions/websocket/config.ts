import {updateDmGmDisplayName} from '@/actions/local/channel_name';
import {storeConfig} from '@/actions/local/config';
import {fetchCategories} from '@/actions/remote/category';
import {storeAndFollowCRT} from '@/actions/remote/collapsed_threads';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getConfig} from '@/database/queries/config';
import {getCurrentTeamId} from '@/database/queries/system';
import {applyPersistenceModeChange, reconcilePersistenceFlag} from '@/managers/ephemeral_mode/persistence';
import {SessionAttributesManager} from '@/managers/session_attributes';
import type {ClientConfig} from '@/types/config';
import type {WebSocketMessage} from '@/types/websocket';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {logError} from '@/utils/log';

import {parseField} from './parse_field';

export async function handleConfigChangedEvent(serverUrl: string, event: WebSocketMessage) {
  const {database} = getServerDatabaseAndOperator(serverUrl);
  const config = parseField<ClientConfig>(event, 'config');
  if (!config) {
    return;
  }
  const before = await getConfig(database);
  await storeAndFollowCRT(serverUrl, database, () => storeConfig(serverUrl, config));

  if (config.LockTeammateNameDisplay && config.LockTeammateNameDisplay !== before.LockTeammateNameDisplay) {
    await updateDmGmDisplayName(serverUrl);
  }
  if (config.EnableManagedChannelCategories !== before.EnableManagedChannelCategories) {
    EphemeralStore.clearManagedCategoryPropertyIds(serverUrl);
    const teamId = await getCurrentTeamId(database);
    if (teamId) {
      await fetchCategories(serverUrl, teamId, {prune: true});
    }
  }

  // This may replace the database, so nothing after it touches `database`.
  await followPersistenceMode(serverUrl, config);
  await followSessionAttributes(serverUrl, before, config);
}

async function followPersistenceMode(serverUrl: string, config: ClientConfig) {
  if (await reconcilePersistenceFlag(serverUrl, config)) {
    const result = await applyPersistenceModeChange(serverUrl);
    if ('error' in result) {
      logError('handleConfigChangedEvent', result.error);
    }
  }
}

async function followSessionAttributes(serverUrl: string, ...configs: [before: ClientConfig, now: ClientConfig]) {
  const [wasOn, isOn] = configs.map((config) => config.FeatureFlagSessionAttributes === 'true');
  if (isOn && !wasOn) {
    await SessionAttributesManager.refreshManifest(serverUrl);
  } else if (wasOn && !isOn) {
    SessionAttributesManager.removeServer(serverUrl);
  }
}
