import {orThrow} from '@/actions/frame';
import {SYSTEM_IDENTIFIERS} from '@/constants/database';
import {Events} from '@/constants/events';
import {getServerCredentials} from '@/database/credentials';
import {DatabaseManager} from '@/database/manager';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getConfig} from '@/database/queries/config';
import {getLicense} from '@/database/queries/system';
import type {Model} from '@/database/records/model';
import {events} from '@/platform/events';
import type {ClientConfig, ClientLicense} from '@/types/config';
import {logError} from '@/utils/log';
import {isZeroPersistenceConfig} from '@/utils/persistence';
import {hasSameSettings} from '@/utils/records';

import {deletePostsForChannelsWithAutotranslation} from './channel_change';
import {removePushSigningKey, storePushSigningKey} from './global';
import {setSystemValue} from './system';

/** Stores nothing for a server that is not signed in: its answer may arrive after a logout. */
export async function storeConfigAndLicense(
  serverUrl: string,
  config: ClientConfig,
  license: ClientLicense,
): Promise<Model[]> {
  try {
    if (!(await getServerCredentials(serverUrl))) {
      return [];
    }
    const {database} = getServerDatabaseAndOperator(serverUrl);
    if (!hasSameSettings(await getLicense(database), license)) {
      orThrow(await setSystemValue(serverUrl, SYSTEM_IDENTIFIERS.LICENSE, license));
      events.emit(Events.LICENSE_CHANGED, {serverUrl, license});
    }
    return await storeConfig(serverUrl, config);
  } catch (error) {
    logError('An error occurred while saving config & license', error);
    return [];
  }
}

/** Writes the settings that differ from the stored ones, and tells of the change. */
export async function storeConfig(serverUrl: string, config: ClientConfig | undefined): Promise<Model[]> {
  if (!config) {
    return [];
  }
  try {
    const {database, operator} = getServerDatabaseAndOperator(serverUrl);
    const stored = await getConfig(database);
    await updatePushSigningKey(serverUrl, stored, config);

    const configs = rowsOf(config).filter(({id, value}) => value !== stored[id]);
    const configsToDelete = rowsOf(stored).filter(({id}) => config[id] === undefined);
    if (configs.length === 0 && configsToDelete.length === 0) {
      return [];
    }
    if (translatesPosts(stored) !== translatesPosts(config)) {
      orThrow(await deletePostsForChannelsWithAutotranslation(serverUrl));
    }
    const models = await operator.handleConfigs({configs, configsToDelete, prepareRecordsOnly: false});
    events.emit(Events.CONFIG_CHANGED, {serverUrl, config});
    if (config.DiagnosticId && config.DiagnosticId !== stored.DiagnosticId) {
      await DatabaseManager.updateServerIdentifier(serverUrl, config.DiagnosticId);
    }
    return models;
  } catch (error) {
    logError('storeConfig', error);
    return [];
  }
}

/**
 * Notifications are checked with this key, also while the app is closed. So it is stored by itself for a server whose
 * other data lives in memory only.
 */
async function updatePushSigningKey(serverUrl: string, stored: ClientConfig, received: ClientConfig) {
  const wasInMemory = isZeroPersistenceConfig(stored);
  const isInMemory = isZeroPersistenceConfig(received);
  const key = received.AsymmetricSigningPublicKey;
  const isOutdated = isInMemory
    ? !wasInMemory || key !== stored.AsymmetricSigningPublicKey
    : wasInMemory || Object.keys(stored).length === 0;
  if (isOutdated) {
    await (isInMemory && key ? storePushSigningKey(serverUrl, key) : removePushSigningKey(serverUrl));
  }
}

function rowsOf(config: ClientConfig) {
  return Object.entries(config).flatMap(([id, value]) => (value === undefined ? [] : [{id, value}]));
}

function translatesPosts(config: ClientConfig) {
  return config.EnableAutoTranslation === 'true';
}
