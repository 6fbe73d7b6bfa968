import {NetworkManager} from '@/client/network_manager';
import type {Client} from '@/client/rest';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {socketClients} from '@/client/websocket/registry';
import {getServerDatabaseAndOperator, type ServerDatabase} from '@/database/manager/open_databases';
import type {Model} from '@/database/records/model';
import {startDetached} from '@/utils/detached';
import {logDebug, logError} from '@/utils/log';

import {forceLogoutIfNecessary} from './forced_logout';

export type ActionFailure = {error: unknown};

/** Ask `'error' in result` first. A success never holds `error`; one with nothing to tell is `{}`. */
export type ActionResult<Success extends object = object> = Success | ActionFailure;

export type FetchOptions = {
  /** Gives the answer and stores nothing, for a caller with a batch of its own. */
  fetchOnly?: boolean;
  groupLabel?: RequestGroupLabel;
};

type LocalActionOptions = {
  /** The function that logs a failure, such as `logWarning`; false for no log. */
  log?: false | ((text: string, error: unknown) => void);

  /** Replaces the usual text of the log, which gives the action's name. */
  logText?: string;
};

export type RemoteActionOptions = LocalActionOptions & {
  /** Whether a failure is checked for the end of the session. Usually the check is started and not waited for. */
  logoutCheck?: 'off' | 'awaited';

  /**
   * For a change about which the server sends this device no event, or one that is skipped. When the request fails, the
   * server may have made the change all the same and only its answer was lost: so a synchronisation follows.
   */
  hasNoEcho?: boolean;
};

/** Asks a server and stores its answer. All that is thrown, also for lack of a client or database, is `{error}`. */
export function remoteAction<Success extends object>(
  name: string,
  serverUrl: string,
  work: (server: ServerDatabase & {client: Client}) => Promise<ActionResult<Success>>,
  options?: RemoteActionOptions,
): Promise<ActionResult<Success>> {
  return requestAction(
    name,
    serverUrl,
    (client) => work({client, ...getServerDatabaseAndOperator(serverUrl)}),
    options,
  );
}

/** A remote action that needs no database, and so also works before the user has signed in. */
export async function requestAction<Success extends object>(
  name: string,
  serverUrl: string,
  work: (client: Client) => Promise<ActionResult<Success>>,
  {log = logDebug, logText = `error on ${name}`, logoutCheck, hasNoEcho}: RemoteActionOptions = {},
): Promise<ActionResult<Success>> {
  try {
    return await work(NetworkManager.getClient(serverUrl));
  } catch (error) {
    if (log) {
      log(logText, error);
    }
    if (hasNoEcho) {
      socketClients.get(serverUrl)?.noteGap();
    }
    if (logoutCheck === 'awaited') {
      await forceLogoutIfNecessary(serverUrl, error);
    } else if (logoutCheck !== 'off') {
      startDetached(forceLogoutIfNecessary(serverUrl, error), 'The forced logout');
    }
    return {error};
  }
}

/** Reads or changes a server's database. Whatever is thrown, also for want of that database, becomes `{error}`. */
export async function localAction<Success extends object>(
  name: string,
  serverUrl: string,
  work: (server: ServerDatabase) => Promise<ActionResult<Success>>,
  {log = logError, logText = `Failed ${name}`}: LocalActionOptions = {},
): Promise<ActionResult<Success>> {
  try {
    return await work(getServerDatabaseAndOperator(serverUrl));
  } catch (error) {
    if (log) {
      log(logText, error);
    }
    return {error};
  }
}

/** For an action that needs the result of another one: if that one has failed, this one fails with the same error. */
export function orThrow<Success extends object>(result: ActionResult<Success>): Success {
  if ('error' in result) {
    throw result.error;
  }
  return result;
}

/**
 * The models that another action has prepared for a shared batch. An action that failed has logged its error, and adds
 * none.
 */
export function modelsOf(result: ActionResult<{models?: Model[]; model?: Model; member?: Model}>): Model[] {
  return 'error' in result ? [] : [result.models, result.model, result.member].flatMap((prepared) => prepared ?? []);
}
