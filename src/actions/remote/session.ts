import {defineMessages, type IntlShape} from 'react-intl';

import {logoutLocally, ownLogouts} from '@/actions/forced_logout';
import {requestAction} from '@/actions/frame';
import {forgetSessionEnds, noteSessionEnds} from '@/actions/local/global';
import {NetworkManager} from '@/client/network_manager';
import {removeStoredToken, storeTokenAgain} from '@/database/credentials';
import {askUser} from '@/managers/alerts';
import {showAlert} from '@/platform/alerts';
import {isCancelled} from '@/platform/http';
import {leaveCallIn} from '@/plugins/calls/in_call';
import {isUnauthorized} from '@/utils/errors';
import {getIntlShape} from '@/utils/intl';
import {logWarning} from '@/utils/log';
import {isRecord} from '@/utils/type_tests';

type LogoutOptions = {
  skipServerLogout?: boolean;

  /** Also removes the server from the list. */
  removeServer?: boolean;

  /** Sends no event about the logout. Then nothing is removed, unless the caller ends the session itself. */
  skipEvents?: boolean;

  /** When the server cannot be told: say so and log out anyway. */
  logoutOnAlert?: boolean;

  /** When the server cannot be told: log out without a word. */
  skipAlert?: boolean;

  /** When the server cannot be told: resolve only once the user has decided. */
  waitForAnswer?: boolean;
};

const messages = defineMessages({
  title: {id: 'logout.fail.title', defaultMessage: 'Logout not complete'},
  body: {
    id: 'logout.fail.message',
    defaultMessage:
      'You’re not fully logged out. Some data may continue to be accessible to this device once the device goes back online. What do you want to do?',
  },
  forcedBody: {
    id: 'logout.fail.message.forced',
    defaultMessage:
      'We could not log you out of the server. Some data may continue to be accessible to this device once the device goes back online.',
  },
  cancel: {id: 'logout.fail.cancel', defaultMessage: 'Cancel'},
  continue: {id: 'logout.fail.continue_anyway', defaultMessage: 'Continue Anyway'},
  ok: {id: 'logout.fail.ok', defaultMessage: 'OK'},
});

/**
 * Asks the server itself. A notice of the end proves nothing: it may be forged, the device's clock may be wrong, and
 * the session may have been extended since.
 */
export async function hasServerEndedSession(serverUrl: string): Promise<boolean> {
  const answer = await requestAction('hasServerEndedSession', serverUrl, (client) => client.getMe(), {
    logoutCheck: 'off',
  });
  return 'error' in answer && isUnauthorized(answer.error);
}

/** `data` tells whether the logout has gone ahead. The session manager then removes what is stored. */
export async function logout(
  serverUrl: string,
  intl: IntlShape = getIntlShape('en'),
  options: LogoutOptions = {},
): Promise<{data: boolean}> {
  await endAtNextStart(serverUrl, options);
  const needsAlert = !options.skipServerLogout && !(await endServerSession(serverUrl)) && !options.skipAlert;
  if (needsAlert && !options.logoutOnAlert) {
    const wentAhead = offerLocalLogout(serverUrl, intl, options);
    return {data: options.waitForAnswer ? await wentAhead : false};
  }
  if (needsAlert) {
    const {formatMessage} = intl;
    showAlert(formatMessage(messages.title), formatMessage(messages.forcedBody), [{text: formatMessage(messages.ok)}]);
  }
  logoutLocally(serverUrl, options);
  return {data: true};
}

/**
 * Has the next start end the session here. So whoever opens the app next finds none, even if it is closed before the
 * server has answered.
 */
async function endAtNextStart(serverUrl: string, options: LogoutOptions) {
  if ('error' in (await noteSessionEnds(serverUrl, options))) {
    // A full device has no room for the note, but can still delete.
    await removeStoredToken(serverUrl);
  }
}

async function endServerSession(serverUrl: string): Promise<boolean> {
  // Leave the call first: once the session has ended, the server can no longer be told.
  leaveCallIn({serverUrl});
  ownLogouts.of(serverUrl).set(true);
  try {
    const {status} = await NetworkManager.getClient(serverUrl).logout();
    return status === 'OK';
  } catch (error) {
    if (showsEndedSession(error)) {
      return true;
    }
    logWarning('An error occurred logging out from the server', serverUrl, error);
    return false;
  } finally {
    ownLogouts.of(serverUrl).set(false);
  }
}

/**
 * Whether a logout has failed because the session had ended already. A cancelled one counts: when another request is
 * refused first, all others are cancelled.
 */
function showsEndedSession(error: unknown): boolean {
  return (isRecord(error) && isCancelled(error.details)) || isUnauthorized(error);
}

async function offerLocalLogout(serverUrl: string, {formatMessage}: IntlShape, options: LogoutOptions) {
  const {goesAhead} = await askUser(formatMessage(messages.title), formatMessage(messages.body), [
    {text: formatMessage(messages.cancel), style: 'cancel', goesAhead: false},
    {text: formatMessage(messages.continue), goesAhead: true},
  ]);
  if (goesAhead) {
    logoutLocally(serverUrl, options);
  } else {
    await storeTokenAgain(serverUrl);
    await forgetSessionEnds(serverUrl);
  }
  return goesAhead;
}
