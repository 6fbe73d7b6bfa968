import {removeServerNotifications} from '@/actions/local/notification';
import {DatabaseManager} from '@/database/manager';
import type {PrepareRows} from '@/database/manager/open_databases';
import {pictureCache} from '@/platform/images';
import {startDetached} from '@/utils/detached';
import {deleteFileCache, deleteFileCacheByDir, SHARED_CACHE_FOLDERS} from '@/utils/file/cache';
import {urlSafeBase64Encode} from '@/utils/ids';
import {logError, logInfo, logWarning} from '@/utils/log';
import {delay} from '@/utils/promises';
import {resetHasEverStartedSync} from '@/utils/team_loading';

const ATTEMPTS = 6;
const RETRY_WAIT_MS = 1000;

/** Erases the server's notices, files and database, and leaves it signed in. Tells whether the database is gone. */
export function wipeServerArtifacts(serverUrl: string): Promise<{success: boolean}> {
  startDetached(removeServerNotifications(serverUrl), 'Removing the notices of a server');
  wipeServerFiles(serverUrl);
  return wipeServerDatabaseWithRetry(serverUrl);
}

export async function wipeServerDatabaseWithRetry(
  serverUrl: string,
  prepareFirstRows?: PrepareRows,
): Promise<{success: boolean}> {
  logInfo('wipeServerDatabaseWithRetry: wipe start', serverUrl);
  for (let attempt = 1; attempt <= ATTEMPTS; attempt++) {
    try {
      await DatabaseManager.wipeServerData(serverUrl, prepareFirstRows);
      logInfo('wipeServerDatabaseWithRetry: wipe complete', serverUrl, `attempts=${attempt}`);
      resetHasEverStartedSync(serverUrl);
      return {success: true};
    } catch (error) {
      logWarning('wipeServerDatabaseWithRetry: wipe attempt failed', serverUrl, `attempt=${attempt}`, error);
    }
    if (attempt < ATTEMPTS) {
      await delay(RETRY_WAIT_MS);
    }
  }
  logError('wipeServerDatabaseWithRetry: wipe exhausted retries', serverUrl);
  return {success: false};
}

/** When something cannot be deleted, the rest still is. `wipeDownloads` can leave the folders of the downloads. */
export function wipeServerFiles(serverUrl: string, wipeDownloads: (url: string) => unknown = deleteFileCache) {
  startDetached(pictureCache.clear(urlSafeBase64Encode(serverUrl)), 'Clearing the cached pictures');
  const outcomes = [
    () => wipeDownloads(serverUrl),
    ...SHARED_CACHE_FOLDERS.map((name) => () => deleteFileCacheByDir(name)),
  ].map(succeeds);
  const success = outcomes.every(Boolean);
  if (success) {
    logInfo('wipeServerFiles complete', serverUrl);
  }
  return {success};
}

function succeeds(deletion: () => unknown): boolean {
  try {
    deletion();
    return true;
  } catch (error) {
    logWarning('wipeServerFiles', error);
    return false;
  }
}
