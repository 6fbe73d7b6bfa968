import {useSignal} from '@/platform/signal';
import type {Subscription} from '@/platform/types';
import {logDebug} from '@/utils/log';

import {blurStrength} from './blur_cover';
import {driver} from './driver';

export {BlurCover} from './blur_cover';
export {AuthenticationOutcome, getAuthenticationOutcome} from './outcome';

/** What the device's owner has set. All values are texts; a flag is on only when it is exactly "true". */
export type ManagedConfig = Record<string, string>;

export type AuthenticateOptions = {
  reason: string;

  /** Whether the device's PIN may stand in for a fingerprint. */
  fallback: boolean;
  supressEnterPassword: boolean;
  blurOnAuthenticate?: boolean;
};

export type DeviceGatesDriver = {
  /** The same record until it changes. */
  getManagedConfig(): ManagedConfig | undefined;
  addManagedConfigListener(listener: (config: ManagedConfig) => void): Subscription;
  enableBlurScreen(on: boolean): void;
  isSecured(): Promise<boolean>;
  authenticate(options: AuthenticateOptions): Promise<void>;
  openSecuritySettings(): void;
  isRooted(): Promise<boolean>;
};

const NOT_MANAGED: ManagedConfig = {};
const PROMPT_BLUR_STRENGTH = 20;

export function getManagedConfig(): ManagedConfig | undefined {
  return driver.getManagedConfig();
}

/** Tells the whole configuration each time. */
export function addManagedConfigListener(listener: (config: ManagedConfig) => void): Subscription {
  return driver.addManagedConfigListener(listener);
}

export function useManagedConfig(): ManagedConfig {
  return useSignal(addManagedConfigListener, getManagedConfig) ?? NOT_MANAGED;
}

/** Blocks screen capture and hides the app in the task list. */
export function enableBlurScreen(on: boolean): void {
  driver.enableBlurScreen(on);
}

/** Covers the app, but not the dialogs above it. */
export function applyBlurEffect(strength: number): void {
  blurStrength.set(strength);
}

export function removeBlurEffect(): void {
  blurStrength.set(0);
}

/** Whether the device has a screen lock. `source` names the asker in the log. */
export async function probeDeviceSecured(source: string): Promise<'secured' | 'notSecured' | 'interrupted'> {
  try {
    return (await driver.isSecured()) ? 'secured' : 'notSecured';
  } catch (error) {
    logDebug(`${source}: could not tell whether the device is secured`, error);
    return 'interrupted';
  }
}

/** Rejects unless the user has passed; `getAuthenticationOutcome` tells why. The blur then stays. */
export async function authenticate(options: AuthenticateOptions): Promise<void> {
  if (options.blurOnAuthenticate) {
    applyBlurEffect(PROMPT_BLUR_STRENGTH);
  }
  await driver.authenticate(options);
  if (options.blurOnAuthenticate) {
    removeBlurEffect();
  }
}

export function openSecuritySettings(): void {
  driver.openSecuritySettings();
}

export function isRooted(): Promise<boolean> {
  return driver.isRooted();
}
