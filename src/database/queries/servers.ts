import {type Observable, of, type Subscription} from 'rxjs';

import {QX_TABLES} from '@/constants/database';
import {PostTypes} from '@/constants/post';
import {findServerDatabase, getServerDatabaseAndOperator, openDatabases} from '@/database/manager/open_databases';
import type {ServersModel} from '@/database/models/app/servers';
import {above, not} from '@/database/records/conditions';
import type {Query} from '@/database/records/query';
import {isBoRPost} from '@/utils/burn_on_read';
import {urlSafeBase64Encode} from '@/utils/ids';
import {isSupportedServer} from '@/utils/server_version';

import {getConfigValue} from './config';
import {getFileById} from './file';
import {getPostById, queryPostsByType} from './post';

type ServersListener = (servers: ServersModel[]) => void;

// Before start-up has opened the app database there is no query, and each reader answers as for no rows.

/** The signed-in servers that were ever shown, the most recently active one first. */
export function queryAllActiveServers(): Query<ServersModel> | undefined {
  return querySignedInServers()
    ?.where({lastActiveAt: above(0)})
    .sortBy('lastActiveAt', 'desc');
}

export function getServer(serverUrl: string): Promise<ServersModel | undefined> {
  return firstOrNothing(queryServers()?.where({url: serverUrl}));
}

export async function getAllServers(): Promise<ServersModel[]> {
  return queryServers()?.fetch() ?? [];
}

/** The server that is shown. If none ever was, any server that is signed in. */
export async function getActiveServer(): Promise<ServersModel | undefined> {
  return latestOf((await querySignedInServers()?.fetch()) ?? []);
}

/** The server that the user has turned to last. */
export function latestOf(servers: readonly ServersModel[]): ServersModel | undefined {
  return [...servers].sort((one, other) => other.lastActiveAt - one.lastActiveAt).at(0);
}

/** Empty when the user is signed in nowhere. */
export async function getActiveServerUrl(): Promise<string> {
  return (await getActiveServer())?.url ?? '';
}

/** Ask this before an event or a late answer changes the screen: the user may look at another server by now. */
export async function isActiveServer(serverUrl: string): Promise<boolean> {
  return (await getActiveServerUrl()) === serverUrl;
}

/** The empty identifier, which all signed-out servers share, names none. */
export function getServerByIdentifier(identifier: string): Promise<ServersModel | undefined> {
  return firstOrNothing(querySignedInServers()?.where({identifier}));
}

/** The server of that name. Of several, the one that is signed in. */
export async function getServerByDisplayName(name: string): Promise<ServersModel | undefined> {
  return latestOf((await getAllServers()).filter(({displayName}) => displayName.toLowerCase() === name.toLowerCase()));
}

export async function getServerDisplayName(serverUrl: string): Promise<string> {
  return (await getServer(serverUrl))?.displayName || serverUrl;
}

/** Signed in or not, unsorted. */
export function observeAllServers(): Observable<ServersModel[]> {
  return queryServers()?.observe(['displayName', 'lastActiveAt', 'persistenceFlag']) ?? of([]);
}

export function observeAllActiveServers(): Observable<ServersModel[]> {
  return queryAllActiveServers()?.observe() ?? of([]);
}

export function observeServerById(id: string): Observable<ServersModel | undefined> {
  return queryServers()?.where({id}).observeFirst() ?? of(undefined);
}

/** Servers that were never active, or whose database cannot be read, do not count. */
export async function areAllServersSupported(): Promise<boolean> {
  const servers = (await getAllServers()).filter(({lastActiveAt}) => lastActiveAt > 0);
  const answers = await Promise.all(servers.map(({url}) => isSupported(url).catch(() => true)));
  return answers.every(Boolean);
}

/**
 * Whether a picture may stay on the device after it was shown. Not once the session of its server, which `folder`
 * names, has ended, and never if it came with a message that burns after reading.
 */
export async function mayStorePicture(folder: string, uri: string): Promise<boolean> {
  const servers = (await querySignedInServers()?.where({persistenceFlag: ''}).fetch()) ?? [];
  const server = servers.find(({url}) => urlSafeBase64Encode(url) === folder);
  const database = server && findServerDatabase(server.url);
  if (!database) {
    return false;
  }
  // For a picture that is only linked, the message is not known. It may be any that burns and has a link.
  if (/\/api\/v4\/image\b/.test(uri)) {
    const burning = await queryPostsByType(database, PostTypes.BURN_ON_READ).fetch();
    return !burning.some(({message}) => message.includes('://'));
  }
  const file = await getFileById(database, /\/files\/(\w+)/.exec(uri)?.[1] ?? '');
  const post = file && (await getPostById(database, file.postId));
  return !post || !isBoRPost(post);
}

/** Tells of the servers that are signed in, unsorted. */
export function subscribeActiveServers(listener: ServersListener): Subscription | undefined {
  return querySignedInServers()?.observe(['displayName', 'lastActiveAt']).subscribe(listener);
}

function queryServers(): Query<ServersModel> | undefined {
  return openDatabases.appDatabase?.database.table(QX_TABLES.APP.SERVERS);
}

function querySignedInServers(): Query<ServersModel> | undefined {
  return queryServers()?.where({identifier: not('')});
}

async function firstOrNothing(query: Query<ServersModel> | undefined): Promise<ServersModel | undefined> {
  return query?.fetchFirst().catch(() => undefined);
}

async function isSupported(serverUrl: string): Promise<boolean> {
  const version = await getConfigValue(getServerDatabaseAndOperator(serverUrl).database, 'Version');
  return isSupportedServer(version);
}
