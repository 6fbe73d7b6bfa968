import {secureStorage} from '@/platform/secure_storage';

import {DatabaseManager} from './manager';

/** Unlike `getActiveServerUrl` among the queries, this names a server with credentials even when none is active. */
export async function getActiveServerUrl(): Promise<string | undefined> {
  return (await DatabaseManager.getActiveServerUrl()) || (await secureStorage.listServers()).at(0);
}
