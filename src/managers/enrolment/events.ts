import {getCurrentUserLocale} from '@/actions/local/user';
import {security, setScreenCapturePolicy, updateRecord} from '@/managers/security/records';
import {enableBlurScreen} from '@/platform/device_gates';
import type {Subscription} from '@/platform/types';
import {startDetached} from '@/utils/detached';
import {logDebug} from '@/utils/log';
import {delay} from '@/utils/promises';
import {isPresent} from '@/utils/type_tests';

import {
  showAuthenticationRequiredAlert,
  showBiometricFailureAlertForOrganization,
  showConditionalAccessAlert,
  showIdentitySwitchRequiredAlert,
  showMAMComplianceFailedAlert,
} from './alerts';
import {ALERT_DELAY_MS, behindBlur, HEAVY_BLUR, LIGHT_BLUR} from './blur';
import {IntuneManager} from './intune_manager';
import {
  type AccountEvent,
  type ComplianceFailure,
  type EnrollmentChange,
  IntuneConditionalLaunchBlockedReasons,
  type IntunePolicy,
  type PolicyChange,
} from './types';
import {onWipeRequested} from './wipe';

export function subscribeToDeviceManagement(): Subscription[] {
  return [
    IntuneManager.subscribeToAuthRequired(detached(onAuthRequired)),
    IntuneManager.subscribeToComplianceFailed(detached(onComplianceFailed)),
    IntuneManager.subscribeToConditionalLaunchBlocked(detached(onConditionalLaunchBlocked)),
    IntuneManager.subscribeToEnrollmentChanges(detached(onEnrollmentChanged)),
    IntuneManager.subscribeToIdentitySwitchRequired(detached(onIdentitySwitchRequired)),
    IntuneManager.subscribeToPolicyChanges(onIntunePolicyChanged),
    IntuneManager.subscribeToWipeRequests(detached(onWipeRequested)),
  ].filter(isPresent);
}

function onIntunePolicyChanged({changed, removed, policy, serverUrls}: PolicyChange) {
  if (removed) {
    setPolicy(serverUrls, null);
  } else if (changed && policy) {
    setPolicy(serverUrls, policy);
  }
}

async function onEnrollmentChanged({enrolled, reason, serverUrls}: EnrollmentChange) {
  logDebug('SecurityManager: Enrollment changed', {enrolled, reason});
  if (!enrolled) {
    setPolicy(
      serverUrls.filter((url) => security.serverConfig.has(url)),
      null,
    );
    return;
  }
  setPolicy(serverUrls, await IntuneManager.getPolicy(serverUrls[0]));
  if (security.activeServer && serverUrls.includes(security.activeServer)) {
    await IntuneManager.setCurrentIdentity(security.activeServer);
  }
}

function onAuthRequired(event: AccountEvent) {
  logEvent('Auth required', event);
  return behindBlur(LIGHT_BLUR, () =>
    wipeAndTell(event, (locale) => showAuthenticationRequiredAlert(event.reason, locale)),
  );
}

async function onConditionalLaunchBlocked(event: AccountEvent) {
  logEvent('Conditional launch blocked', event);
  if (event.reason === IntuneConditionalLaunchBlockedReasons.LAUNCH_BLOCKED) {
    await behindBlur(LIGHT_BLUR, () => wipeAndTell(event, showConditionalAccessAlert));
  } else if (event.reason === IntuneConditionalLaunchBlockedReasons.LAUNCH_CANCELED) {
    await offerLaunchAgain(event.serverUrls[0]);
  }
}

async function offerLaunchAgain(serverUrl: string) {
  await delay(ALERT_DELAY_MS);
  const locale = await getCurrentUserLocale(serverUrl);
  if ((await behindBlur(LIGHT_BLUR, () => showBiometricFailureAlertForOrganization(serverUrl, locale))) === 'retry') {
    await IntuneManager.setCurrentIdentity(serverUrl);
  }
}

function onIdentitySwitchRequired(event: AccountEvent) {
  logEvent('Identity switch required', event);
  return wipeAndTell(event, showIdentitySwitchRequiredAlert);
}

async function onComplianceFailed(event: ComplianceFailure) {
  logEvent('Compliance failed', event);
  enableBlurScreen(true);
  await behindBlur(HEAVY_BLUR, () => wipeAndTell(event, (locale) => showMAMComplianceFailedAlert(event, locale)));
  setScreenCapturePolicy();
}

async function wipeAndTell(account: AccountEvent, tell: (locale?: string) => Promise<unknown>) {
  // Read first, because the wipe also deletes the user's language.
  const locale = account.serverUrls.length > 0 ? await getCurrentUserLocale(account.serverUrls[0]) : undefined;
  await Promise.all([onWipeRequested(account), tell(locale)]);
}

function setPolicy(serverUrls: string[], intunePolicy: IntunePolicy | null) {
  serverUrls.forEach((url) => updateRecord(url, {intunePolicy}));
  setScreenCapturePolicy();
}

function logEvent(name: string, {reason, serverUrls}: AccountEvent) {
  logDebug(`SecurityManager: ${name}`, {reason, serverCount: serverUrls.length});
}

function detached<Event>(handle: (event: Event) => Promise<unknown>) {
  return (event: Event) => startDetached(handle(event), 'Handling an event of device management');
}
