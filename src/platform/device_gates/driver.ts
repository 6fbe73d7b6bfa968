import {isRootedExperimentalAsync} from 'expo-device';
import {ActivityAction, startActivityAsync} from 'expo-intent-launcher';
import {
  authenticateAsync,
  getEnrolledLevelAsync,
  type LocalAuthenticationError,
  SecurityLevel,
} from 'expo-local-authentication';

import {deviceBridge} from '@/platform/device_bridge';
import {createSignal} from '@/platform/signal';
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
    const result = await authenticateAsync({promptMessage: reason, disableDeviceFallback: !fallback});
    if (!result.success) {
      throw new AuthenticationError(OUTCOMES[result.error] ?? AuthenticationOutcome.Unavailable, result.error);
    }
  },
  openSecuritySettings: () =>
    startDetached(startActivityAsync(ActivityAction.SECURITY_SETTINGS), 'Opening the security settings'),
  isRooted: isRootedExperimentalAsync,
};
