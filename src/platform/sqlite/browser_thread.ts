// SQLite itself in a browser: a thread of its own, which carries out one call after the other.

import {AccessHandlePoolVFS} from 'expo-sqlite/web/wa-sqlite/AccessHandlePoolVFS';
import {MemoryVFS} from 'expo-sqlite/web/wa-sqlite/MemoryVFS';
import {
  Factory,
  SQLITE_FULL,
  SQLITE_INTEGER,
  SQLITE_IOERR,
  SQLITE_OK,
  SQLITE_ROW,
  type SQLiteAPI,
  SQLiteError,
} from 'expo-sqlite/web/wa-sqlite/sqlite-api';
import loadModule from 'expo-sqlite/web/wa-sqlite/wa-sqlite';
import wasmFile from 'expo-sqlite/web/wa-sqlite/wa-sqlite.wasm';

import {delay} from '@/utils/promises';

import type {Statement, Value} from './index';
import {FILE_ENDINGS, IN_MEMORY} from './paths';
import {FILE_SETTINGS, MAX_IDLE_STATEMENTS} from './settings';
import {writeTogether} from './transaction';

export type Calls = typeof calls;
export type Call = {id: number; name: keyof Calls; args: unknown[]};
/** `code` is SQLite's own, if it has refused the call. */
export type Answer = {id: number} & ({value: unknown} | {failure: string; code?: number});

const FOLDER = 'expo-sqlite';
const MEMORY = 'memory';
/** Places for a database's file, its log and what SQLite writes for a while. Each one makes the start longer. */
const FREE_PLACES = 6;
const PLACE_BYTES = 4096;
const TRIAL = 'is_there_room';
const TRY_AGAIN_MS = 100;
const LONGEST_WAIT_MS = 5000;

/** The keys are never used again, so that a late call for a closed database cannot reach another one. */
const connections = new Map<number, Connection>();
let lastConnection = 0;
// Loads before the first call, which only comes when the page has the app to itself.
const loading = loadModule({locateFile: () => wasmFile}).catch(async () => {
  // A proxy's page may have come in its place, and stay in the browser's cache.
  const file = await fetch(wasmFile, {cache: 'reload'});
  return loadModule({wasmBinary: await file.arrayBuffer()});
});
let started: ReturnType<typeof start> | undefined;

const calls = {
  async start() {
    await (started ??= start());
  },
  open,
  read: (connection: number, statement: Statement) => connectionOf(connection).run(statement),
  write: (connection: number, statements: readonly Statement[]) => connectionOf(connection).write(statements),
  async vacuumInto(connection: number, path: string) {
    await connectionOf(connection).run({text: 'VACUUM INTO ?', args: [await nameOf(path)]});
  },
  async close(connection: number) {
    await connectionOf(connection).close();
    connections.delete(connection);
  },
  async deleteFiles(path: string) {
    const {places} = await (started ??= start());
    const name = await nameOf(path);
    FILE_ENDINGS.forEach((ending) => places.jDelete(name + ending, 0));
  },
};

let lastCall: Promise<unknown> = Promise.resolve();

self.onmessage = ({data: {id, name, args}}: MessageEvent<Call>) => {
  const carryOut = calls[name] as (...all: unknown[]) => unknown;
  lastCall = lastCall
    .then(() => carryOut(...args))
    .then(
      (value): Answer => ({id, value}),
      (error: Error): Answer => ({
        id,
        failure: error.message,
        code: error instanceof SQLiteError ? error.code : undefined,
      }),
    )
    .then((answer) => self.postMessage(answer));
};

/** Turns a full store's exception into an SQLite error. Otherwise it would stop SQLite in the middle of its work. */
class Places extends AccessHandlePoolVFS {
  override jWrite(file: number, data: Uint8Array, offset: number): number {
    try {
      return super.jWrite(file, data, offset) === SQLITE_OK ? SQLITE_OK : SQLITE_FULL;
    } catch (error) {
      return error instanceof DOMException && error.name === 'QuotaExceededError' ? SQLITE_FULL : SQLITE_IOERR;
    }
  }
}

/** Takes all files, so the page must have the app to itself. */
async function start() {
  const module = await loading;
  const sqlite = Factory(module);
  const places = await takePlaces(module);
  sqlite.vfs_register(places, true);
  sqlite.vfs_register(await MemoryVFS.create(MEMORY, module), false);
  return {sqlite, places};
}

/**
 * Opens the files that hold the databases, as soon as they are free. After a reload, the thread of the page before
 * finishes its work of up to two seconds, and keeps them until then.
 */
async function takePlaces(module: object): Promise<Places> {
  const until = Date.now() + LONGEST_WAIT_MS;
  const tried: Places[] = [];
  for (;;) {
    const places = new Places(FOLDER, module);
    try {
      await places.isReady();
      return places;
    } catch (error) {
      const isTaken = error instanceof DOMException && error.name === 'NoModificationAllowedError';
      if (!isTaken || Date.now() > until) {
        throw error;
      }
      tried.push(places);
      await delay(TRY_AGAIN_MS);
      // A failed try holds the files that were free, and on a busy disk goes on taking them for a while.
      await Promise.all(tried.map((each) => each.close()));
    }
  }
}

async function open(path: string): Promise<number> {
  const {sqlite, places} = await (started ??= start());
  const isFile = path !== IN_MEMORY;
  if (isFile) {
    // Each open database may still want a place for its log.
    const missing = places.getSize() + connections.size + FREE_PLACES - places.getCapacity();
    // On a full device, the places that are there must do.
    if (missing > 0 && (await hasRoomFor(missing))) {
      await places.addCapacity(missing);
    }
  }
  const address = await sqlite.open_v2(isFile ? await nameOf(path) : path, 0, isFile ? FOLDER : MEMORY);
  const connection = new Connection(sqlite, address);
  try {
    // The store has no shared memory, without which SQLite keeps a write-ahead log only for a single owner.
    for (const setting of isFile ? ['locking_mode = EXCLUSIVE', ...FILE_SETTINGS] : []) {
      await connection.run({text: `PRAGMA ${setting}`, args: []});
    }
  } catch (error) {
    await connection.close();
    throw error;
  }
  connections.set(++lastConnection, connection);
  return lastConnection;
}

/**
 * Whether the device has room for so many places more. One that is begun without room would keep the next start from
 * opening any.
 */
async function hasRoomFor(places: number): Promise<boolean> {
  const root = await navigator.storage.getDirectory();
  try {
    const trial = await (await root.getFileHandle(TRIAL, {create: true})).createSyncAccessHandle();
    try {
      trial.write(new Uint8Array(places * PLACE_BYTES));
    } finally {
      trial.close();
      await root.removeEntry(TRIAL);
    }
    return true;
  } catch {
    return false;
  }
}

/** The store refuses paths of more than 64 characters, and ours hold a server's whole address. */
async function nameOf(path: string): Promise<string> {
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(path));
  return Array.from(new Uint8Array(digest, 0, 16), (byte) => byte.toString(16).padStart(2, '0')).join('');
}

function connectionOf(id: number): Connection {
  const connection = connections.get(id);
  if (!connection) {
    throw new Error('The database is closed.');
  }
  return connection;
}

class Connection {
  /** By their text, the longest unused first. */
  private readonly prepared = new Map<string, number>();

  constructor(
    private readonly sqlite: SQLiteAPI,
    private readonly database: number,
  ) {}

  /** Gives the first value of the first row. */
  async run({text, args}: Statement): Promise<Value> {
    const {sqlite} = this;
    const statement = this.prepared.get(text) ?? (await this.prepare(text));
    this.prepared.delete(text);
    this.prepared.set(text, statement);
    try {
      args.forEach((value, index) => this.bind(statement, index + 1, value));
      return (await sqlite.step(statement)) === SQLITE_ROW ? this.firstValue(statement) : null;
    } finally {
      // `reset` repeats the error of the run, which the caller already has.
      await sqlite.reset(statement).catch(() => undefined);
    }
  }

  async write(statements: readonly Statement[]): Promise<void> {
    const isOpen = () => !this.sqlite.get_autocommit(this.database);
    await writeTogether(statements, (statement) => this.run(statement), isOpen);
  }

  async close(): Promise<void> {
    for (const statement of this.prepared.values()) {
      await this.sqlite.finalize(statement);
    }
    await this.sqlite.close(this.database);
  }

  private async prepare(text: string): Promise<number> {
    if (this.prepared.size >= MAX_IDLE_STATEMENTS) {
      const [[oldest, statement]] = this.prepared;
      this.prepared.delete(oldest);
      await this.sqlite.finalize(statement);
    }
    const {value} = await this.sqlite.statements(this.database, text, {unscoped: true}).next();
    return value;
  }

  private bind(statement: number, place: number, value: Value) {
    const isLong = Number.isSafeInteger(value) && value !== Number(value) << 0;
    this.sqlite.bind(statement, place, isLong ? BigInt(Number(value)) : value);
  }

  private firstValue(statement: number): Value {
    const isInteger = this.sqlite.column_type(statement, 0) === SQLITE_INTEGER;
    return isInteger ? this.sqlite.column_int_safe(statement, 0) : this.sqlite.column(statement, 0);
  }
}
