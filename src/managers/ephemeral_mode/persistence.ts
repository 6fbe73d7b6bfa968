import type {ActionResult} from '@/actions/frame';
import {keepingUnsent} from '@/actions/local/kept_texts';
import {cancelSessionNotification} from '@/actions/local/session_notification';
import {prepareCommonSystemValues} from '@/actions/local/system';
import {refetchCurrentUser} from '@/actions/remote/current_user';
import {getServerCredentials} from '@/database/credentials';
import {DatabaseManager} from '@/database/manager';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {isActiveServer, getServer} from '@/database/queries/servers';
import {getCommonSystemValues, getPushVerificationStatus} from '@/database/queries/system';
import {terminateSession} from '@/managers/session/termination';
import {WebsocketManager} from '@/managers/websocket/manager';
import {synchroniseAgain} from '@/managers/websocket/resync';
import type {ClientConfig} from '@/types/config';
import {getFullErrorMessage} from '@/utils/errors';
import {logError} from '@/utils/log';
import {isZeroPersistenceConfig} from '@/utils/persistence';

import {EphemeralModeManager} from '.';
import {wipeServerDatabaseWithRetry, wipeServerFiles} from './wipe';

/** Stores whether the server's data may be on disk. True when its database has to move between disk and memory. */
export async function reconcilePersistenceFlag(serverUrl: string, config: ClientConfig): Promise<boolean> {
  try {
    const stored = (await getServer(serverUrl))?.persistenceFlag;
    const wanted = isZeroPersistenceConfig(config) ? 'zero-persistence' : '';
    if (stored === undefined || stored === wanted) {
      return false;
    }
    await DatabaseManager.updatePersistenceFlag(serverUrl, wanted);
    return [stored, wanted].includes('zero-persistence');
  } catch (error) {
    logError('reconcilePersistenceFlag', error);
    return false;
  }
}

/** Makes a new database for the server, on disk or in memory as its flag says. If that fails, signs the server out. */
export async function applyPersistenceModeChange(serverUrl: string): Promise<ActionResult> {
  EphemeralModeManager.removeServer(serverUrl);
  const watchAgain = () => EphemeralModeManager.addServer(serverUrl, {cleanFileCache: false});
  try {
    await rebuildDatabase(serverUrl);
    await reconnect(serverUrl);
  } catch (error) {
    logError('applyPersistenceModeChange', serverUrl, error);
    const {error: failures} = await terminateSession(serverUrl, {keepsUnsent: true});
    if (failures) {
      logError('applyPersistenceModeChange: terminateSession failed', serverUrl);
      await watchAgain();
    }
    return {error};
  }
  await watchAgain();
  return {};
}

/** The user stays in the same team and channel. */
async function rebuildDatabase(serverUrl: string) {
  const {database} = getServerDatabaseAndOperator(serverUrl);
  const {currentTeamId, currentChannelId} = await getCommonSystemValues(database);
  const currentPushVerificationStatus = await getPushVerificationStatus(database);
  await cancelSessionNotification(serverUrl);
  await WebsocketManager.invalidateClient(serverUrl);

  const wiped = await keepingUnsent(serverUrl, (firstRows) => wipeServerDatabaseWithRetry(serverUrl, firstRows));
  if (!wiped.success) {
    throw new Error('Failed to wipe server database after changing persistence mode');
  }
  wipeServerFiles(serverUrl);

  const user = await refetchCurrentUser(serverUrl);
  if ('error' in user) {
    throw new Error(`applyPersistenceModeChange: failed to seed current user: ${getFullErrorMessage(user.error)}`);
  }
  const {operator} = getServerDatabaseAndOperator(serverUrl);
  const kept = {currentTeamId, currentChannelId, currentPushVerificationStatus};
  await operator.batchRecords(await prepareCommonSystemValues(operator, kept), 'applyPersistenceModeChange');
}

/** Opens a new socket, whose first synchronisation fills the new database. Then the screens switch to that database. */
async function reconnect(serverUrl: string) {
  const credentials = await getServerCredentials(serverUrl);
  if (credentials) {
    await WebsocketManager.createClient(serverUrl, credentials.token, credentials.preauthSecret);
    await WebsocketManager.initializeClient(serverUrl);
    // While there was no socket, the mode may have changed once more, or this run met another change.
    synchroniseAgain(serverUrl);
  }
  if (await isActiveServer(serverUrl)) {
    await DatabaseManager.setActiveServerDatabase(serverUrl);
  }
}
