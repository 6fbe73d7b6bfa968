import type {ActionResult} from '@/actions/frame';
import {keepingUnsent} from '@/actions/local/kept_texts';
import {setCurrentUserId} from '@/actions/local/system';
import {fetchMe} from '@/actions/remote/current_user';
import {loginEntry} from '@/actions/remote/sync/login';
import {MINUTE} from '@/constants/durations';
import {Events} from '@/constants/events';
import {Launch} from '@/constants/launch';
import {getServerCredentials} from '@/database/credentials';
import {DatabaseManager} from '@/database/manager';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {isActiveServer, getServer} from '@/database/queries/servers';
import {EphemeralModeManager} from '@/managers/ephemeral_mode';
import {wipeServerDatabaseWithRetry} from '@/managers/ephemeral_mode/wipe';
import {noteNoFreeze} from '@/managers/launch/reopening';
import {determineRouteFromLaunchProps, openLaunchRoute} from '@/managers/launch/route';
import {events} from '@/platform/events';
import {network} from '@/platform/network';
import {isDatabaseCorruptionError} from '@/utils/database_errors';
import {isUnauthorized} from '@/utils/errors';
import {logDebug, logError, logInfo, logWarning} from '@/utils/log';
import {perServer} from '@/utils/per_server';

/** When a database is damaged again within this time, another wipe would not help. */
const ATTEMPT_WINDOW_MS = 5 * MINUTE;

const attempts = perServer(() => ({isRunning: false, lastAt: -Infinity}));

/**
 * Replaces a damaged database by an empty one and fills it from the server. Tells whether the database was replaced.
 */
export async function attemptServerDatabaseRecovery(
  serverUrl: string,
  error: unknown,
  source: string,
  {resync = true} = {},
): Promise<boolean> {
  if (!isDatabaseCorruptionError(error)) {
    return false;
  }
  const attempt = attempts.get(serverUrl);
  if (attempt.isRunning) {
    logWarning('attemptServerDatabaseRecovery: recovery already in progress', serverUrl, source);
    return false;
  }
  if (Date.now() - attempt.lastAt <= ATTEMPT_WINDOW_MS) {
    logError('attemptServerDatabaseRecovery: recovery loop detected, giving up', serverUrl, source, error);
    return false;
  }

  attempt.isRunning = true;
  attempt.lastAt = Date.now();
  logError('attemptServerDatabaseRecovery: corruption detected', serverUrl, source, error);
  try {
    await keepingUnsent(serverUrl, (firstRows) => DatabaseManager.wipeServerData(serverUrl, firstRows));
    logInfo('attemptServerDatabaseRecovery: database wiped and recreated', serverUrl, source);
    if (resync) {
      await resyncAfterRecovery(serverUrl, source);
    }
    return true;
  } catch (failure) {
    logError('attemptServerDatabaseRecovery: recovery failed', serverUrl, source, failure);
    return false;
  } finally {
    attempt.isRunning = false;
  }
}

/** Fills a wiped database as after a sign-in, and shows the server if it is active. An ended session signs it out. */
export async function restoreServerAfterDatabaseWipe(serverUrl: string): Promise<ActionResult> {
  try {
    if (!(await network.read()).isConnected) {
      return {error: 'no_connection'};
    }
    if (!(await getServerCredentials(serverUrl))) {
      return {error: 'no_credentials'};
    }
    const me = await fetchMe(serverUrl);
    if ('error' in me) {
      return isUnauthorized(me.error) ? signOut(serverUrl, me.error) : me;
    }
    await refill(serverUrl, me.user.id);
    // The time without a socket may have run out again. The home would show a database that was erased.
    if ((await getServer(serverUrl))?.persistenceFlag === 'wiped') {
      return {error: 'erased_again'};
    }
    if (await showNewDatabase(serverUrl)) {
      // The wipe may have cut off the opening of a channel. The new start would take that for a freeze, and reopen
      // nothing.
      noteNoFreeze();
      openLaunchRoute(await determineRouteFromLaunchProps({launchType: Launch.Normal, serverUrl, coldStart: true}));
    }
    return {};
  } catch (error) {
    logError('restoreServerAfterDatabaseWipe', serverUrl, error);
    return {error};
  }
}

async function resyncAfterRecovery(serverUrl: string, source: string) {
  const restored = await restoreServerAfterDatabaseWipe(serverUrl);
  if ('error' in restored) {
    logError('attemptServerDatabaseRecovery: re-sync failed after recovery', serverUrl, source, restored.error);
    // The next connection fills the new database, so the screens and the server's policy must follow that one.
    await showNewDatabase(serverUrl);
    await EphemeralModeManager.watchNewDatabase(serverUrl);
  }
}

async function refill(serverUrl: string, userId: string) {
  await setCurrentUserId(getServerDatabaseAndOperator(serverUrl).operator, userId);
  await EphemeralModeManager.watchNewDatabase(serverUrl);
  const entered = await loginEntry({serverUrl});
  if ('error' in entered) {
    await keepingUnsent(serverUrl, (firstRows) => wipeServerDatabaseWithRetry(serverUrl, firstRows));
    throw entered.error;
  }
}

/** Does nothing for an inactive server, which must not take over the screen. Tells whether it was active. */
async function showNewDatabase(serverUrl: string): Promise<boolean> {
  const isActive = await isActiveServer(serverUrl);
  if (isActive) {
    await DatabaseManager.setActiveServerDatabase(serverUrl);
  }
  return isActive;
}

function signOut(serverUrl: string, error: unknown): ActionResult {
  logDebug('restoreServerAfterDatabaseWipe: 401 on fetchMe', serverUrl, error);
  events.emit(Events.SERVER_LOGOUT, {serverUrl, removeServer: false, isEndedByServer: true});
  return {};
}
