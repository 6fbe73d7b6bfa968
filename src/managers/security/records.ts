import type {IntunePolicy} from '@/managers/enrolment/types';
import {ManagedApp} from '@/managers/managed_app';
import {enableBlurScreen} from '@/platform/device_gates';
import type {ClientConfig} from '@/types/config';

import {hasExpired} from './presence';

type ServerSecurityConfig = {
  /** Undefined until the server's settings are known. */
  siteName?: string;
  Biometrics?: boolean;
  JailbreakProtection?: boolean;
  PreventScreenCapture?: boolean;

  /** Whether the last attempt to authenticate for this server succeeded. */
  authenticated?: boolean;

  /** When the user last passed its gates, or left it for another server. */
  lastAccessed?: number;
  intunePolicy?: IntunePolicy | null;
};

/** What each server demands of the device, and which server is active. Gates and device management share this. */
export const security: {activeServer?: string; readonly serverConfig: Map<string, ServerSecurityConfig>} = {
  serverConfig: new Map(),
};

/** A server without a record demands nothing. */
export function recordOf(serverUrl = ''): Readonly<ServerSecurityConfig> {
  return security.serverConfig.get(serverUrl) ?? {};
}

export function updateRecord(serverUrl: string, changes: ServerSecurityConfig): void {
  security.serverConfig.set(serverUrl, {...recordOf(serverUrl), ...changes});
}

export function demandsOf(config: ClientConfig = {}): ServerSecurityConfig {
  return {
    siteName: config.SiteName,
    Biometrics: config.MobileEnableBiometrics === 'true',
    JailbreakProtection: config.MobileJailbreakProtection === 'true',
    PreventScreenCapture: config.MobilePreventScreenCapture === 'true',
  };
}

// A server's own demand does not apply if the device's owner or a policy controls the same thing.

export function isAuthenticationHandledElsewhere(serverUrl: string): boolean {
  return ManagedApp.demands('inAppPinCode') || Boolean(recordOf(serverUrl).intunePolicy?.isPINRequired);
}

export function isRootCheckHandledElsewhere(serverUrl: string): boolean {
  return ManagedApp.demands('jailbreakProtection') || Boolean(recordOf(serverUrl).intunePolicy);
}

export function needsBiometrics(serverUrl: string): boolean {
  const {Biometrics = false, authenticated, lastAccessed = 0} = recordOf(serverUrl);
  return Biometrics && !isAuthenticationHandledElsewhere(serverUrl) && (!authenticated || hasExpired(lastAccessed));
}

export function needsRootCheck(serverUrl: string): boolean {
  return Boolean(recordOf(serverUrl).JailbreakProtection) && !isRootCheckHandledElsewhere(serverUrl);
}

export function isScreenCapturePrevented(serverUrl?: string): boolean {
  const {PreventScreenCapture = false, intunePolicy} = recordOf(serverUrl);
  return PreventScreenCapture && intunePolicy?.isScreenCaptureAllowed !== false;
}

/** Blocks or allows screen capture as the active server asks. */
export function setScreenCapturePolicy(): void {
  if (!ManagedApp.demands('blurApplicationScreen')) {
    enableBlurScreen(isScreenCapturePrevented(security.activeServer));
  }
}
