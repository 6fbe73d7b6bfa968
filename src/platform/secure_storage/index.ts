import {base64url} from '@/platform/crypto';
import {oneByOne} from '@/utils/in_order';

import {driver} from './driver';

/** Both members may hold a token: never log or show either. */
type SecureEntry = {username: string; password: string};

/** `false` is a reported failure, and any call may reject. Deleting what is not there answers true. */
interface SecureStorage {
  setCredential(server: string, user: string, password: string): Promise<boolean>;
  getCredential(server: string): Promise<SecureEntry | undefined>;
  deleteCredential(server: string): Promise<boolean>;

  /** At most one a server, beside its credential. */
  setGeneric(server: string, user: string, password: string): Promise<boolean>;
  getGeneric(server: string): Promise<SecureEntry | undefined>;
  deleteGeneric(server: string): Promise<boolean>;

  /** The servers that have a credential, oldest first. */
  listServers(): Promise<string[]>;
}

/** Keys hold only letters, digits, ".", "-" and "_". */
export type SecureStorageDriver = {
  read(key: string): Promise<string | undefined>;
  write(key: string, value: string): Promise<boolean>;
  remove(key: string): Promise<boolean>;
};

/** Two changes at once would each write their own list of servers. */
const inTurn = oneByOne();

// The phone's store cannot list its keys, so one entry names the servers.
const SERVERS_KEY = 'servers';

export const secureStorage: SecureStorage = {
  // The name is written first and removed last, so that a crash leaves no token that nobody knows of.
  setCredential: (server, username, password) =>
    inTurn(async () => (await addServer(server)) && write(keyOf('credential', server), {username, password})),
  getCredential: (server) => inTurn(() => read<SecureEntry>(keyOf('credential', server))),
  deleteCredential: (server) =>
    inTurn(async () => {
      const isGone = await driver.remove(keyOf('credential', server));
      if (isGone) {
        // A full device may refuse this, and a name without a token does no harm.
        await removeServer(server).catch(() => false);
      }
      return isGone;
    }),
  setGeneric: (server, username, password) => inTurn(() => write(keyOf('generic', server), {username, password})),
  getGeneric: (server) => inTurn(() => read<SecureEntry>(keyOf('generic', server))),
  deleteGeneric: (server) => inTurn(() => driver.remove(keyOf('generic', server))),
  listServers: () => inTurn(readServers),
};

async function addServer(server: string): Promise<boolean> {
  const servers = await readServers();
  return servers.includes(server) || write(SERVERS_KEY, [...servers, server]);
}

async function removeServer(server: string): Promise<boolean> {
  const others = (await readServers()).filter((other) => other !== server);
  return write(SERVERS_KEY, others);
}

async function readServers(): Promise<string[]> {
  return (await read<string[]>(SERVERS_KEY)) ?? [];
}

async function read<Value>(key: string): Promise<Value | undefined> {
  const text = await driver.read(key);
  return text === undefined ? undefined : JSON.parse(text);
}

function write(key: string, value: SecureEntry | string[]): Promise<boolean> {
  return driver.write(key, JSON.stringify(value));
}

function keyOf(kind: 'credential' | 'generic', server: string): string {
  return `${kind}.${base64url(new TextEncoder().encode(server))}`;
}
