import {
  forgetSessionEnds,
  noteSessionEnds,
  removePushDisabledInServerAcknowledged,
  removePushSigningKey,
} from '@/actions/local/global';
import {readUnsent} from '@/actions/local/kept_texts';
import {removeServerNotifications} from '@/actions/local/notification';
import {cancelSessionNotification} from '@/actions/local/session_notification';
import {NetworkManager} from '@/client/network_manager';
import {getServerCredentials, removeServerCredentials} from '@/database/credentials';
import {DatabaseManager} from '@/database/manager';
import {getEndingSessions} from '@/database/queries/global';
import {WebsocketManager} from '@/managers/websocket/manager';
import {clearCookiesForServer} from '@/platform/http';
import {pictureCache} from '@/platform/images';
import {startDetached} from '@/utils/detached';
import {isPassingFailure} from '@/utils/errors';
import {deleteFileCache, deleteFileCacheByDir, SHARED_CACHE_FOLDERS} from '@/utils/file/cache';
import {emptyFunction} from '@/utils/functions';
import {urlSafeBase64Encode} from '@/utils/ids';
import {logError, logWarning} from '@/utils/log';
import {delay, pauseAfter} from '@/utils/promises';
import {forgetServer} from '@/utils/server_memory';

import {dataGoneSteps, sessionEndSteps} from './session_end';

type TerminationFailure = {operation: string; error: unknown};

type Step = {operation: string; run: (serverUrl: string) => unknown; isCritical?: boolean};

/**
 * Removes all that the device has stored for a server's session; with `removeServer` also the server's place in the
 * list. With `keepsUnsent`, what the user has not sent yet waits for their next sign-in. A failure does not stop the
 * later steps, and has the next start take all of them again. The result lists those that leave a token, a connection
 * or messages.
 */
export async function terminateSession(
  serverUrl: string,
  {removeServer = false, keepsUnsent = false} = {},
): Promise<{error?: TerminationFailure[]}> {
  const keepUnsent = keepsUnsent ? await readUnsent(serverUrl) : emptyFunction;
  await noteSessionEnds(serverUrl, {removeServer});
  const failures = await takeSteps(serverUrl, stepsOf(removeServer));
  // A full device can store some changes only now that the data has gone.
  const lasting = await takeSteps(
    serverUrl,
    failures.map(({step}) => step),
  );
  keepUnsent();
  if (lasting.length > 0) {
    await noteSessionEnds(serverUrl, {removeServer});
  } else {
    await forgetSessionEnds(serverUrl).catch((error: unknown) => logWarning('The end of a session stays noted', error));
  }
  const error = lasting.flatMap(({step: {operation, isCritical}, error}) => (isCritical ? {operation, error} : []));
  return error.length > 0 ? {error} : {};
}

async function takeSteps(serverUrl: string, steps: readonly Step[]) {
  const failures: Array<{step: Step; error: unknown}> = [];
  for (const step of steps) {
    try {
      await step.run(serverUrl);
    } catch (error) {
      if (step.isCritical) {
        logError(`terminateSession: ${step.operation} failed`, error);
      } else {
        logWarning(`terminateSession: ${step.operation} failed (non-critical)`, error);
      }
      failures.push({step, error});
    }
  }
  return failures;
}

/**
 * Finishes the logouts that the last run did not get through. Called before any session opens: whoever has chosen to
 * log out is logged out, and finds nothing left behind, even if the app was closed before the server had answered or
 * the last step was done.
 */
export async function finishSessionEnds(): Promise<void> {
  for (const {serverUrl, removeServer} of await getEndingSessions()) {
    startDetached(endOnServer(serverUrl), 'Telling a server of a logout');
    await terminateSession(serverUrl, {removeServer});
  }
}

/**
 * Logs out on the server, if its token is still stored: it may not have heard of that. It is told as soon as there is a
 * network.
 */
async function endOnServer(serverUrl: string) {
  const credentials = await getServerCredentials(serverUrl);
  if (credentials) {
    const client = await NetworkManager.makeClient(serverUrl, credentials.token, credentials.preauthSecret);
    const logout = () => client.logout().catch((error: unknown) => error);
    for (let failures = 0; isPassingFailure(await logout()); failures++) {
      await delay(pauseAfter(failures));
    }
  }
}

function stepsOf(removeServer: boolean): Step[] {
  return [
    {operation: 'cancelSessionNotification', run: cancelSessionNotification},
    // Must come before the token is removed: an answer that is still on its way could store a new one.
    {operation: 'invalidateNetworkClient', run: (url) => NetworkManager.invalidateClient(url), isCritical: true},
    {operation: 'removeServerCredentials', run: removeServerCredentials, isCritical: true},
    {operation: 'removeServerNotifications', run: removeServerNotifications},
    {operation: 'invalidateWebsocketClient', run: (url) => WebsocketManager.invalidateClient(url), isCritical: true},
    ...Array.from(sessionEndSteps, ([operation, run]) => ({operation, run})),
    ...(removeServer ? REMOVAL_STEPS : SIGN_OUT_STEPS),
    // Must come after all steps that could still store something in memory.
    {operation: 'forgetServer', run: forgetServer},
    ...Array.from(dataGoneSteps, ([operation, run]) => ({operation, run})),
    {operation: 'clearCookies', run: clearCookiesForServer},
    {operation: 'deleteFileCache', run: deleteFileCache},
    {operation: 'deleteSharedCaches', run: () => SHARED_CACHE_FOLDERS.forEach(deleteFileCacheByDir)},
    {operation: 'clearPictures', run: (url) => pictureCache.clear(urlSafeBase64Encode(url))},
  ];
}

const SIGN_OUT_STEPS: Step[] = [
  {operation: 'databaseOperation', run: (url) => DatabaseManager.deleteServerDatabase(url), isCritical: true},
];

const REMOVAL_STEPS: Step[] = [
  {
    operation: 'removePushDisabledInServerAcknowledged',
    run: (url) => removePushDisabledInServerAcknowledged(urlSafeBase64Encode(url)),
  },
  {operation: 'removePushSigningKey', run: removePushSigningKey},
  {operation: 'databaseOperation', run: (url) => DatabaseManager.destroyServerDatabase(url), isCritical: true},
];
