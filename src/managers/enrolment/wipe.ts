import {logout} from '@/actions/remote/session';
import {security} from '@/managers/security/records';
import {terminateSession} from '@/managers/session/termination';
import {startDetached} from '@/utils/detached';
import {logDebug, logError} from '@/utils/log';

import {IntuneManager} from './intune_manager';
import type {ManagedAccount} from './types';

/** The active server comes last. Its logout leads the user to a server that remains. */
export async function onWipeRequested({oid, serverUrls}: ManagedAccount): Promise<void> {
  logDebug('SecurityManager: Wipe requested', {serverCount: serverUrls.length});
  const {activeServer} = security;
  const results = [];
  for (const serverUrl of serverUrls.filter((url) => url !== activeServer)) {
    results.push(await performSelectiveWipe(serverUrl));
  }
  if (activeServer && serverUrls.includes(activeServer)) {
    await logout(activeServer, undefined, {skipAlert: true});
  }
  await IntuneManager.cleanupAfterWipe(oid);
  await IntuneManager.reportWipeComplete(oid, results.every(Boolean));
}

/** Starts the wipes that an earlier run of the app did not finish. */
export async function retryPendingWipes(): Promise<void> {
  const pending = await IntuneManager.getPendingWipes();
  if (pending.length > 0) {
    logDebug('SecurityManager: Retrying pending wipes', {count: pending.length});
    startDetached(Promise.all(pending.map(retryWipe)), 'Retrying a wipe');
  }
}

async function retryWipe({oid, serverUrls}: ManagedAccount) {
  const results = await Promise.all(serverUrls.map(performSelectiveWipe));
  await IntuneManager.reportWipeComplete(oid, results.every(Boolean));
}

/** Ends a session without leading the user elsewhere. Tells whether everything has been deleted. */
async function performSelectiveWipe(serverUrl: string): Promise<boolean> {
  await logout(serverUrl, undefined, {skipAlert: true, skipEvents: true});
  const {error} = await terminateSession(serverUrl);
  if (error) {
    logError('SecurityManager: terminateSession failed', {errors: error.map(({operation}) => operation)});
    return false;
  }
  logDebug('SecurityManager: Server wiped successfully');
  return true;
}
