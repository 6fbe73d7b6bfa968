import {Launch} from '@/constants/launch';
import {LocalConfig} from '@/constants/local_config';
import {isUrlLocked} from '@/managers/managed_app/server_lock';
import type {LaunchProps} from '@/managers/navigation/screen_props';
import type {ManagedConfig} from '@/platform/device_gates';
import {isSameAddress} from '@/utils/url/rewrite';

type Prefill = {
  url?: string;
  displayName?: string;
  connectsAtOnce: boolean;
  /** A link has named another server than the one that manages this device. */
  isLinkDenied: boolean;
};

/** What the launch, the device's management and the build put into the form. */
export function getPrefill(launch: Partial<LaunchProps>, managed: ManagedConfig): Prefill {
  const {launchType} = launch;
  const isLocked = managed.allowOtherServers === 'false';
  const offered = {
    url: launch.serverUrl || managed.serverUrl || LocalConfig.DefaultServerUrl,
    displayName: launch.displayName || managed.serverName || LocalConfig.DefaultServerName,
    connectsAtOnce: isLocked || LocalConfig.AutoSelectServerUrl,
    isLinkDenied: false,
  };

  const prefill: Prefill = {...offered};
  if (launchType === Launch.AddServer) {
    Object.assign(prefill, {url: launch.serverUrl, displayName: launch.displayName});
  } else if (launchType === Launch.DeepLink || launchType === Launch.AddServerFromDeepLink) {
    const linked = linkedAddress(launch.extra);
    const isAllowed = isSameAddress(linked, managed.serverUrl);
    Object.assign(
      prefill,
      managed.serverUrl
        ? {url: managed.serverUrl, connectsAtOnce: isLocked && isAllowed, isLinkDenied: !isAllowed}
        : {url: linked, connectsAtOnce: true},
    );
  }
  return isUrlLocked(managed) ? {...prefill, url: managed.serverUrl} : prefill;
}

/** A link names its server without a scheme, and an invalid link names none. */
function linkedAddress(extra: LaunchProps['extra']) {
  if (!extra || !('url' in extra) || !extra.data) {
    return undefined;
  }
  return `${extra.url.startsWith('http://') ? 'http' : 'https'}://${extra.data.serverUrl}`;
}
