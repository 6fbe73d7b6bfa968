import {secureStorage} from '@/platform/secure_storage';

import {DatabaseManager} from './manager';

/** The active server, or else the first one that has credentials. */
export async function getActiveServerUrl(): Promise<string | undefined> {
  return (await DatabaseManager.getActiveServerUrl()) || (await secureStorage.listServers()).at(0);
}
