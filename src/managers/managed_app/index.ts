import {AuthenticationSource, DEFAULT_VENDOR} from '@/constants/device_gates';
import {
  alertDeviceIsNotTrusted,
  showAuthenticationInterruptedAlert,
  showNotSecuredAlert,
} from '@/managers/security/alerts';
import {setGateClosed} from '@/managers/security/cover';
import {isDeviceRooted, runAuthenticationAttempt} from '@/managers/security/device_checks';
import {handleAppStateResume, leaveApp, waitForMainApp} from '@/managers/security/presence';
import {appState, type AppStateName} from '@/platform/app_state';
import {
  addManagedConfigListener,
  enableBlurScreen,
  getManagedConfig,
  type ManagedConfig,
  probeDeviceSecured,
} from '@/platform/device_gates';
import type {Subscription} from '@/platform/types';
import {startDetached} from '@/utils/detached';
import {logDebug} from '@/utils/log';
import {newestRun} from '@/utils/newest_run';
import {hasSameSettings} from '@/utils/records';

type Rule = 'blurApplicationScreen' | 'inAppPinCode' | 'jailbreakProtection';

const SOURCE = AuthenticationSource.ManagedApp;

/** Enforces what the device's owner has configured for the whole app, whichever server is active. */
class ManagedAppSingleton {
  backgroundSince = 0;
  private cacheConfig: ManagedConfig = {};
  private vendor = DEFAULT_VENDOR;
  private performingAuthentication = false;
  private subscriptions?: Subscription[];
  private readonly processing = newestRun();

  /** Closes the gates at once, so that nothing is drawn before they have passed. */
  init(): void {
    logDebug('ManagedApp: Initializing');
    this.subscriptions ??= [
      addManagedConfigListener((config) => this.onConfigDelivered(config)),
      appState.onChange((state) => startDetached(this.onAppStateChange(state), 'The device gate')),
    ];
    startDetached(this.processConfig(getManagedConfig()), 'The device gate');
  }

  cleanup(): void {
    this.subscriptions?.forEach((subscription) => subscription.remove());
    this.subscriptions = undefined;
  }

  demands(rule: Rule): boolean {
    return this.cacheConfig[rule] === 'true';
  }

  private onConfigDelivered(config: ManagedConfig) {
    if (!hasSameSettings(config, this.cacheConfig)) {
      startDetached(this.processConfig(config), 'The device gate');
    }
  }

  private async processConfig(config: ManagedConfig = {}) {
    const isNewest = this.processing.begin();
    this.cacheConfig = config;
    this.vendor = config.vendor || this.vendor;
    if (Object.keys(config).length > 0) {
      enableBlurScreen(this.demands('blurApplicationScreen'));
    }

    setGateClosed('device authentication', this.demands('inAppPinCode'));
    setGateClosed('rooted device', this.demands('jailbreakProtection'));
    const isBlocked = this.demands('jailbreakProtection') && (await isDeviceRooted());
    while (isBlocked && isNewest()) {
      await alertDeviceIsNotTrusted(this.vendor);
    }
    if (isNewest()) {
      setGateClosed('rooted device', false);
      await this.handleDeviceAuthentication();
    }
  }

  private onAppStateChange(state: AppStateName) {
    return handleAppStateResume(state, this, {
      source: SOURCE,
      isGateOpen: () => this.performingAuthentication,
      authenticate: async (expired) => {
        // After a short absence, it is enough to check that the device still has a screen lock.
        if (this.demands('inAppPinCode') && (expired || (await probeDeviceSecured(SOURCE)) !== 'secured')) {
          await this.handleDeviceAuthentication();
        }
      },
    });
  }

  /** Asks until the user has passed or the rule is gone. Does nothing when a gate is already asking. */
  private async handleDeviceAuthentication() {
    if (this.performingAuthentication || !this.demands('inAppPinCode')) {
      return;
    }
    this.performingAuthentication = true;
    setGateClosed('device authentication', true);
    try {
      let hasPassed = false;
      while (!hasPassed && this.demands('inAppPinCode')) {
        hasPassed = await this.runAuthenticationGate();
      }
      this.backgroundSince = 0;
      setGateClosed('device authentication', false);
    } finally {
      this.performingAuthentication = false;
    }
  }

  private async runAuthenticationGate(): Promise<boolean> {
    await waitForMainApp();
    const attempt = await runAuthenticationAttempt(SOURCE, this.vendor, {supressEnterPassword: true});
    if (attempt === 'failed') {
      await leaveApp();
    } else if (attempt === 'notSecured') {
      await showNotSecuredAlert(undefined, this.vendor);
    } else if (attempt === 'interrupted') {
      await showAuthenticationInterruptedAlert(undefined, this.vendor);
    }
    return attempt === 'success';
  }
}

export const ManagedApp = new ManagedAppSingleton();
