import {useMemo} from 'react';

import {LocalConfig} from '@/constants/local_config';
import {getManagedConfig, type ManagedConfig, useManagedConfig} from '@/platform/device_gates';
import {isSameAddress} from '@/utils/url/rewrite';

type ServerLock = Pick<typeof LocalConfig, 'AutoSelectServerUrl' | 'DefaultServerName' | 'DefaultServerUrl'>;

/** The managed configuration, where a build that is locked to one server counts as managed too. */
export function useServerManagedConfig(): ManagedConfig {
  const managed = useManagedConfig();
  return useMemo(() => applyServerLock(managed, LocalConfig), [managed]);
}

/** A server that the device's owner has configured takes precedence over the build's. */
export function applyServerLock(managed: ManagedConfig, build: ServerLock): ManagedConfig {
  if (managed.serverUrl || !build.AutoSelectServerUrl || !build.DefaultServerUrl) {
    return managed;
  }
  return {
    ...managed,
    allowOtherServers: 'false',
    serverUrl: build.DefaultServerUrl,
    serverName: managed.serverName || build.DefaultServerName,
  };
}

export function isUrlLocked({allowOtherServers, serverUrl}: ManagedConfig): boolean {
  return allowOtherServers === 'false' && Boolean(serverUrl);
}

/** Whether the lock keeps the user from signing in at that server. */
export function isLockedOut(serverUrl: string): boolean {
  const managed = applyServerLock(getManagedConfig() ?? {}, LocalConfig);
  return isUrlLocked(managed) && !isSameAddress(serverUrl, managed.serverUrl);
}
