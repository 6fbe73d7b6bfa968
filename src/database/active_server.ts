import {secureStorage} from '@/platform/secure_storage';

import {DatabaseManager} from './manager';

/** Unlike the function of that name among the queries, it names the first server with credentials when none is active. */
export async function getActiveServerUrl(): Promise<string | undefined> {
  return (await DatabaseManager.getActiveServerUrl()) || (await secureStorage.listServers()).at(0);
}
