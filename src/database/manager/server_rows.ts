import {QX_TABLES} from '@/constants/database';
import {type ActiveServerOptions, Events} from '@/constants/events';
import type {PersistenceFlag, ServersModel} from '@/database/models/app/servers';
import {getActiveServer, getAllServers, getServer, latestOf} from '@/database/queries/servers';
import type {Editable} from '@/database/records/model';
import {events} from '@/platform/events';
import {isStorageFull} from '@/utils/database_errors';
import {logError} from '@/utils/log';

import {openDatabases} from './open_databases';

type ServerEntry = {databaseFilePath: string; displayName: string; serverUrl: string; identifier?: string};

/** Without an `identifier`, as at start-up, a server that is listed already keeps its identifier and its name. */
export async function addServerToAppDatabase({
  databaseFilePath,
  displayName,
  serverUrl,
  identifier = '',
}: ServerEntry): Promise<void> {
  const database = openDatabases.appDatabase?.database;
  if (!database) {
    return;
  }
  try {
    const server =
      (await getServer(serverUrl)) ??
      database.table(QX_TABLES.APP.SERVERS).prepareCreate((row) => {
        row.url = serverUrl;
        row.displayName = displayName;
      });
    await server.update((row) => {
      row.dbPath = databaseFilePath;
      if (identifier) {
        identify(row, identifier, displayName);
      }
    });
  } catch (error) {
    logError('Error adding server to App database', error);
  }
}

export function updateServerIdentifier(serverUrl: string, identifier: string, displayName?: string): Promise<void> {
  return updateServer(serverUrl, (row) => identify(row, identifier, displayName));
}

export function updateServerDisplayName(serverUrl: string, displayName: string): Promise<void> {
  return updateServer(serverUrl, (row) => (row.displayName = displayName));
}

export function updatePersistenceFlag(serverUrl: string, flag: PersistenceFlag): Promise<void> {
  return updateServer(serverUrl, (row) => (row.persistenceFlag = flag));
}

/** The options are for the security manager, which listens to the event. */
export async function setActiveServerDatabase(serverUrl: string, options?: ActiveServerOptions): Promise<void> {
  const [server, active] = await Promise.all([getServer(serverUrl), getActiveServer()]);
  // Its session may have ended while the user was signing in, or passing its gates.
  if (!server || !openDatabases.serverDatabases.has(serverUrl)) {
    return;
  }
  // The server with the latest time is the active one. The time always grows, even if the clock was set back.
  const lastActiveAt = Math.max(Date.now(), (active?.lastActiveAt ?? 0) + 1);
  const activate = (row: Editable<ServersModel>) => (row.lastActiveAt = lastActiveAt);
  const stored = server.update(activate).catch((error: unknown) => {
    if (!isStorageFull(error)) {
      throw error;
    }
    // A full device cannot store this, so it holds in memory only: all servers stay readable.
    return openDatabases.appDatabase?.database.hold([server.prepareUpdate(activate)]);
  });
  // The event goes out before the write ends, so that the gates cover the server's screens before these are drawn.
  events.emit(Events.ACTIVE_SERVER_CHANGED, {serverUrl, options});
  await stored;
}

/**
 * A server whose database did not open at the start cannot be shown. If it is the active one, the user goes on with the
 * server that they used last among the others. Gives the address of the server to show, or nothing if none is open.
 */
export async function activateOpenServer(): Promise<string | undefined> {
  const open = (await getAllServers()).filter(({url}) => openDatabases.serverDatabases.has(url));
  const serverUrl = latestOf(open)?.url;
  if (serverUrl && serverUrl !== (await getActiveServer())?.url) {
    await setActiveServerDatabase(serverUrl);
  }
  return serverUrl;
}

async function updateServer(serverUrl: string, fill: (row: Editable<ServersModel>) => void) {
  await (await getServer(serverUrl))?.update(fill);
}

function identify(row: Editable<ServersModel>, identifier: string, displayName?: string) {
  row.identifier = identifier;
  row.displayName = displayName || row.displayName;
}
