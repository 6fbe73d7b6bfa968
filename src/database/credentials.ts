import {secureStorage} from '@/platform/secure_storage';
import {oneByOne} from '@/utils/in_order';
import {logWarning} from '@/utils/log';
import type {Challenge} from '@/utils/pkce';
import {isPresent} from '@/utils/type_tests';

export type ServerCredential = {
  serverUrl: string;

  /** Despite its name, this is a copy of the token and not a user's id. So it is a secret. */
  userId: string;
  token: string;
  preauthSecret?: string;
};

/** A single sign-on that the user has left the app to complete, for example in the browser. */
export type UnfinishedSignOn = {
  serverUrl: string;
  displayName: string;
  identifier: string;
  preauthSecret?: string;
  challenge: Challenge;
};

const SECRET_USER = 'preshared_secret';
/** The storage keys its entries by server URL; this key stands for the unfinished sign-on. */
const UNFINISHED_SIGN_ON = 'left sign-on';

/** Absent until `getAllServerCredentials` has loaded it. */
let cache: Map<string, ServerCredential> | undefined;

/** Sign-in does not wait until its token is stored, and a sign-out right after it must still delete that token. */
const inTurn = oneByOne();

/** Nothing when the user is not signed in there, or the storage cannot be read. */
export function getServerCredentials(serverUrl: string): Promise<ServerCredential | undefined> {
  return inTurn(async () => {
    const cached = cache?.get(serverUrl);
    return cached ? {...cached} : readCredentials(serverUrl);
  });
}

/** The first call decides which servers are loaded: those named, or else all. Later calls read only the cache. */
export function getAllServerCredentials(serverUrls: string[] = []): Promise<ServerCredential[]> {
  return inTurn(async () => {
    cache ??= await loadCredentials(serverUrls.length > 0 ? serverUrls : await secureStorage.listServers());
    return Array.from(cache.values(), (credential) => ({...credential}));
  });
}

/** Without a secret, a stored one is deleted. A failure is logged and not thrown. */
export async function setServerCredentials(serverUrl: string, token: string, preauthSecret?: string): Promise<void> {
  if (!serverUrl || !token) {
    return;
  }
  await inTurn(async () => {
    await demand(secureStorage.setCredential(serverUrl, token, token), 'failed to store credentials');
    await (preauthSecret
      ? demand(secureStorage.setGeneric(serverUrl, SECRET_USER, preauthSecret), 'failed to store preauth secret')
      : demand(secureStorage.deleteGeneric(serverUrl), 'failed to reset preauth secret'));
    cache?.delete(serverUrl);
    cache?.set(serverUrl, {serverUrl, userId: token, token, preauthSecret: preauthSecret || undefined});
  }).catch((error: unknown) => logWarning('could not set credentials', error));
}

/** Keeps the preauth secret, which is removed only with the server itself. Throws when the token is still stored. */
export function removeServerCredentials(serverUrl: string): Promise<void> {
  return inTurn(async () => {
    await demand(secureStorage.deleteCredential(serverUrl), 'failed to remove credentials');
    cache?.delete(serverUrl);
  });
}

/**
 * Removes the token from the device, but not from memory: the session goes on until the app is closed, and the next
 * start finds none.
 */
export async function removeStoredToken(serverUrl: string): Promise<void> {
  await inTurn(() => demand(secureStorage.deleteCredential(serverUrl), 'failed to remove the stored token')).catch(
    (error: unknown) => logWarning('could not remove the stored token', error),
  );
}

/** Takes `removeStoredToken` back, unless the session has ended meanwhile. */
export async function storeTokenAgain(serverUrl: string): Promise<void> {
  const {token = '', preauthSecret} = (await getServerCredentials(serverUrl)) ?? {};
  await setServerCredentials(serverUrl, token, preauthSecret);
}

export function getPreauthSecret(serverUrl: string): Promise<string | undefined> {
  return inTurn(() => readSecret(serverUrl));
}

/** For a server without a session: `setServerCredentials` stores nothing there. A failure is logged and not thrown. */
export function setPreauthSecret(serverUrl: string, preauthSecret: string): Promise<void> {
  return inTurn(() =>
    demand(secureStorage.setGeneric(serverUrl, SECRET_USER, preauthSecret), 'failed to store preauth secret'),
  ).catch((error: unknown) => logWarning('could not store the preauth secret', error));
}

export function removePreauthSecret(serverUrl: string): Promise<void> {
  return inTurn(async () => {
    await demand(secureStorage.deleteGeneric(serverUrl), 'failed to reset preauth secret');
    delete cache?.get(serverUrl)?.preauthSecret;
  }).catch((error: unknown) => logWarning('could not remove the preauth secret', error));
}

/** Only one at a time: a second takes the place of the first. */
export async function storeUnfinishedSignOn(signOn: UnfinishedSignOn): Promise<void> {
  await secureStorage.setGeneric(UNFINISHED_SIGN_ON, signOn.serverUrl, JSON.stringify(signOn));
}

export async function takeUnfinishedSignOn(): Promise<UnfinishedSignOn | undefined> {
  const entry = await secureStorage.getGeneric(UNFINISHED_SIGN_ON);
  await secureStorage.deleteGeneric(UNFINISHED_SIGN_ON);
  return entry && JSON.parse(entry.password);
}

export function clearCachedServerCredentials(): void {
  cache = undefined;
}

async function loadCredentials(serverUrls: string[]): Promise<Map<string, ServerCredential>> {
  const credentials = await Promise.all(serverUrls.map(readCredentials));
  return new Map(credentials.filter(isPresent).map((credential) => [credential.serverUrl, credential]));
}

async function readCredentials(serverUrl: string): Promise<ServerCredential | undefined> {
  const entry = await secureStorage.getCredential(serverUrl).catch(logUnreadable);
  if (!entry?.password || entry.password === 'undefined') {
    return undefined;
  }
  const userId = entry.username.slice(entry.username.lastIndexOf(',') + 1);
  return {serverUrl, userId, token: entry.password, preauthSecret: await readSecret(serverUrl)};
}

async function readSecret(serverUrl: string): Promise<string | undefined> {
  return (await secureStorage.getGeneric(serverUrl).catch(logUnreadable))?.password;
}

function logUnreadable(error: unknown): undefined {
  logWarning('could not read credentials', error);
}

async function demand(change: Promise<boolean>, failure: string) {
  if (!(await change)) {
    throw new Error(failure);
  }
}
