import {logout} from '@/actions/remote/session';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getConfig} from '@/database/queries/config';
import {getCurrentUser} from '@/database/queries/user';
import {recordOf} from '@/managers/security/records';
import {oneByOne} from '@/utils/in_order';
import {logDebug, logError} from '@/utils/log';
import {delay} from '@/utils/promises';

import {showMAMDeclinedAlert, showMAMEnrollmentFailedAlert, showMAMEnrollmentRequiredAlert} from './alerts';
import {ALERT_DELAY_MS, behindBlur, LIGHT_BLUR} from './blur';
import {IntuneManager} from './intune_manager';

const inTurn = oneByOne();

/** Has the user enrol where the server asks for it. False when they have declined, or the enrolment has failed. */
export async function ensureMAMEnrollmentForActiveServer(serverUrl: string): Promise<boolean> {
  return !(await IntuneManager.isIntuneMAMEnabledForServer(serverUrl)) || inTurn(() => enrolIfNeeded(serverUrl));
}

async function enrolIfNeeded(serverUrl: string) {
  const {database} = getServerDatabaseAndOperator(serverUrl);
  const [isEnrolled, user, {IntuneAuthService, IntuneScope}] = await Promise.all([
    IntuneManager.isManagedServer(serverUrl),
    getCurrentUser(database),
    getConfig(database),
  ]);
  if (isEnrolled || (user && user.authService.toLowerCase() !== IntuneAuthService?.toLowerCase())) {
    return true;
  }
  if (!IntuneScope) {
    // The user cannot fix this, and the server's other gates must still run.
    logError('Cannot enrol: the server names no IntuneScope');
    return true;
  }
  logDebug('The server asks for an enrolment', {serverUrl});
  return behindBlur(LIGHT_BLUR, async () => {
    await delay(ALERT_DELAY_MS);
    return (await agreesToEnrol(serverUrl, user?.locale)) && enrol(serverUrl, IntuneScope, user?.locale);
  });
}

async function agreesToEnrol(serverUrl: string, locale?: string) {
  const {siteName} = recordOf(serverUrl);
  if (await showMAMEnrollmentRequiredAlert(siteName, locale)) {
    return true;
  }
  logDebug('The user has declined the enrolment');
  return (await showMAMDeclinedAlert(serverUrl, siteName, locale)) === 'retry';
}

async function enrol(serverUrl: string, scope: string, locale?: string) {
  try {
    const {identity} = await IntuneManager.login(serverUrl, [scope]);
    await IntuneManager.enrollServer(serverUrl, identity);
    await IntuneManager.setCurrentIdentity(serverUrl);
    logDebug('Enrolled');
    return true;
  } catch (error) {
    logError('The enrolment failed', error);
    await showMAMEnrollmentFailedAlert(locale);
    await logout(serverUrl, undefined, {removeServer: true, waitForAnswer: true});
    return false;
  }
}
