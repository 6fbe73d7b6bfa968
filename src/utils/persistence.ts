import type {ClientConfig} from '@/types/config';

import {isMinimumServerVersion} from './server_version';

/** The server forbids to keep any of its data on the device. */
export function isZeroPersistenceConfig(config: ClientConfig | undefined): boolean {
  return config?.MobileEphemeralModeEnabled === 'true' && config.MobileEphemeralModeAutoCacheCleanupDays === '0';
}

/** Whether a lost connection can be resumed. From version 6.5 on, servers have no setting for it. */
export function hasReliableWebsocket(version?: string, enableReliableWebSockets?: string): boolean {
  return (Boolean(version) && isMinimumServerVersion(version, 6, 5)) || enableReliableWebSockets === 'true';
}
