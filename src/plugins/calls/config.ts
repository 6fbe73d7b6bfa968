import {Calls} from '@/constants/calls';
import type {IceServer} from '@/types/calls';
import {isMinimumServerVersion} from '@/utils/server_version';

import type {CallsConfig} from './state';

export function isSupportedServerCalls(serverVersion?: string): boolean {
  const {MAJOR_VERSION, MIN_VERSION, PATCH_VERSION} = Calls.RequiredServer;
  return isMinimumServerVersion(serverVersion, MAJOR_VERSION, MIN_VERSION, PATCH_VERSION);
}

/** The full records, or else the plain addresses. */
export function getICEServersConfigs({
  ICEServersConfigs,
  ICEServers,
}: Pick<CallsConfig, 'ICEServersConfigs' | 'ICEServers'>): IceServer[] {
  if (ICEServersConfigs?.length) {
    return ICEServersConfigs;
  }
  return ICEServers?.length ? [{urls: ICEServers}] : [];
}
