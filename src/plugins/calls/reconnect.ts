import type {RequestGroupLabel} from '@/client/rest/request_options';
import {Calls} from '@/constants/call';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getConfigValue} from '@/database/queries/config';
import {getCurrentUserId} from '@/database/queries/system';
import {isMinimumServerVersion} from '@/utils/server_version';

import {loadConfigAndCalls} from './load';

const {MAJOR_VERSION, MIN_VERSION, PATCH_VERSION} = Calls.RequiredServer;

/** Also called when the server has turned its calls plugin on or off. */
export async function handleCallsReconnect(serverUrl: string, groupLabel?: RequestGroupLabel): Promise<void> {
  const {database} = getServerDatabaseAndOperator(serverUrl);
  const version = await getConfigValue(database, 'Version');
  if (isMinimumServerVersion(version, MAJOR_VERSION, MIN_VERSION, PATCH_VERSION)) {
    await loadConfigAndCalls(serverUrl, await getCurrentUserId(database), groupLabel);
  }
}
