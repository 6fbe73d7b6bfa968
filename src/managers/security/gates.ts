import {AuthenticationSource, DEFAULT_VENDOR} from '@/constants/device_gates';
import {removeBlurEffect} from '@/platform/device_gates';
import {startDetached} from '@/utils/detached';
import {oneByOne} from '@/utils/in_order';

import {
  showAuthenticationInterruptedAlert,
  showBiometricFailureAlert,
  showDeviceNotTrustedAlert,
  showNotSecuredAlert,
} from './alerts';
import {type Attempt, isDeviceRooted, runAuthenticationAttempt} from './device_checks';
import {
  isAuthenticationHandledElsewhere,
  isRootCheckHandledElsewhere,
  isScreenCapturePrevented,
  needsBiometrics,
  needsRootCheck,
  recordOf,
  security,
  updateRecord,
} from './records';

// The device shows one prompt at a time.
const inTurn = oneByOne();

/** When true, the user gets an alert. With `siteName`, the check also runs for a server that is not signed in yet. */
export async function isDeviceJailbroken(serverUrl: string, siteName?: string): Promise<boolean> {
  const isDemanded = siteName === undefined ? needsRootCheck(serverUrl) : !isRootCheckHandledElsewhere(serverUrl);
  const isBlocked = isDemanded && (await isDeviceRooted());
  if (isBlocked) {
    startDetached(showDeviceNotTrustedAlert(serverUrl, siteName || recordOf(serverUrl).siteName), 'The root check');
  }
  return isBlocked;
}

/** Makes the same check, but resolves only after the user has answered the alert. */
export async function passesRootCheck(serverUrl: string): Promise<boolean> {
  const isBlocked = needsRootCheck(serverUrl) && (await isDeviceRooted());
  if (isBlocked) {
    await showDeviceNotTrustedAlert(serverUrl, recordOf(serverUrl).siteName);
  }
  return !isBlocked;
}

export async function authenticateWithBiometricsIfNeeded(serverUrl: string): Promise<boolean> {
  return !needsBiometrics(serverUrl) || authenticateWithBiometrics(serverUrl);
}

/** Whether the user has passed. A refusal shows its own alert. `siteName` is for a server that is not signed in yet. */
export async function authenticateWithBiometrics(serverUrl: string, siteName?: string): Promise<boolean> {
  const isKnown = siteName !== undefined || security.serverConfig.has(serverUrl);
  if (!isKnown || isAuthenticationHandledElsewhere(serverUrl)) {
    return true;
  }
  const name = siteName || recordOf(serverUrl).siteName;
  noteAuthenticated(serverUrl, false);

  // Another prompt for the same server may have been passed while this one waited.
  switch (await inTurn(async () => (recordOf(serverUrl).authenticated ? 'success' : prompt(serverUrl, name)))) {
    case 'success':
      return true;
    case 'interrupted':
      return (
        (await showAuthenticationInterruptedAlert(serverUrl, name)) === 'retry' &&
        authenticateWithBiometrics(serverUrl, siteName)
      );
    case 'notSecured':
      await showNotSecuredAlert(serverUrl, name);
      return false;
    case 'failed':
      return (
        (await showBiometricFailureAlert(serverUrl, name)) === 'retry' &&
        authenticateWithBiometrics(serverUrl, siteName)
      );
  }
}

async function prompt(serverUrl: string, name?: string): Promise<Attempt> {
  const blurOnAuthenticate = shouldBlurOnAuthenticate(serverUrl);
  const attempt = await runAuthenticationAttempt(AuthenticationSource.SecurityManager, name || DEFAULT_VENDOR, {
    supressEnterPassword: false,
    blurOnAuthenticate,
  });
  if (blurOnAuthenticate) {
    // After a failure, the gate's cover hides the server instead.
    removeBlurEffect();
  }
  noteAuthenticated(serverUrl, attempt === 'success');
  return attempt;
}

function shouldBlurOnAuthenticate(serverUrl: string) {
  return serverUrl === security.activeServer && isScreenCapturePrevented(serverUrl);
}

function noteAuthenticated(serverUrl: string, authenticated: boolean) {
  if (security.serverConfig.has(serverUrl)) {
    updateRecord(serverUrl, {authenticated, lastAccessed: Date.now()});
  }
}
