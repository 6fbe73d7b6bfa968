import {useMemo} from 'react';

import {LocalConfig} from '@/constants/local_config';
import {type ManagedConfig, useManagedConfig} from '@/platform/device_gates';

type ServerLock = Pick<typeof LocalConfig, 'AutoSelectServerUrl' | 'DefaultServerName' | 'DefaultServerUrl'>;

/** The managed configuration, where a build that is locked to one server counts as managed too. */
export function useServerManagedConfig(): ManagedConfig {
  const managed = useManagedConfig();
  return useMemo(() => applyServerLock(managed, LocalConfig), [managed]);
}

/** A server that the device's owner names wins over the build's. */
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
