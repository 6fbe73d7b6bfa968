import {isRootedExperimentalAsync} from 'expo-device';
import {ActivityAction, startActivityAsync} from 'expo-intent-launcher';
import {
  authenticateAsync,
  cancelAuthenticate,
  getEnrolledLevelAsync,
  type LocalAuthenticationError,
  SecurityLevel,
} from 'expo-local-authentication';

import {appState} from '@/platform/app_state';
import {deviceBridge} from '@/platform/device_bridge';
import {createSignal} from '@/platform/signal';
import {startTimer} from '@/platform/time';
import {startDetached} from '@/utils/detached';
import {logWarning} from '@/utils/log';

import type {DeviceGatesDriver, ManagedConfig} from './index';
import {AuthenticationError, AuthenticationOutcome} from './outcome';

const OUTCOMES: Partial<Record<LocalAuthenticationError, AuthenticationOutcome>> = {
  app_cancel: AuthenticationOutcome.Cancelled,
  authentication_failed: AuthenticationOutcome.Failed,
  lockout: AuthenticationOutcome.Failed,
  system_cancel: AuthenticationOutcome.Cancelled,
  user_cancel: AuthenticationOutcome.Cancelled,
};

/** The answer to a typed PIN comes within this time of the app's return. */
const ANSWER_MS = 1000;

const changes = createSignal<[ManagedConfig]>('managed configuration');
let managedConfig = deviceBridge?.getManagedConfig();

deviceBridge?.addListener('onManagedConfigChanged', (config) => {
  managedConfig = config;
  changes.emit(config);
});

export const driver: DeviceGatesDriver = {
  getManagedConfig() {
    if (!managedConfig) {
      logWarning("DeviceBridge is missing from this build: the device owner's rules are not applied.");
      managedConfig = {};
    }
    return Object.keys(managedConfig).length > 0 ? managedConfig : undefined;
  },
  addManagedConfigListener: changes.on,
  enableBlurScreen: (on) => deviceBridge?.blockCapture(on),
  isSecured: async () => (await getEnrolledLevelAsync()) !== SecurityLevel.NONE,
  async authenticate({reason, fallback}) {
    let isAsking = true;
    // A prompt that is asked for just as the user leaves the app neither shows nor ends, and would hold up all others.
    const endLost = () => isAsking && startDetached(cancelAuthenticate(), 'Ending a lost prompt');
    const returns = appState.onChange((state) => state === 'active' && startTimer(ANSWER_MS, endLost));
    const result = await authenticateAsync({promptMessage: reason, disableDeviceFallback: !fallback}).finally(() => {
      isAsking = false;
      returns.remove();
    });
    if (!result.success) {
      throw new AuthenticationError(OUTCOMES[result.error] ?? AuthenticationOutcome.Unavailable, result.error);
    }
  },
  openSecuritySettings: () =>
    startDetached(startActivityAsync(ActivityAction.SECURITY_SETTINGS), 'Opening the security settings'),
  isRooted: isRootedExperimentalAsync,
};
