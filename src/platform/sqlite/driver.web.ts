import {sha256} from '@noble/hashes/sha2.js';
import {bytesToHex, utf8ToBytes} from '@noble/hashes/utils.js';
import {deleteDatabaseAsync} from 'expo-sqlite';

import {openConnection, type Store} from './connection';
import type {SqliteDriver} from './index';
import {FILE_ENDINGS, IN_MEMORY} from './paths';

const STORE_FOLDER = 'expo-sqlite';
/** A database takes one for its file and one for its log. */
const PLACES_A_DATABASE = 2;
/** For servers that are added before the page is next loaded. Each place lengthens every start. */
const SPARE_PLACES = 18;
/** The app's own and one server's. */
const USUAL_DATABASES = 2;
const FREE_PLACE_DIGEST = {position: 516, data: new Uint32Array([0xfecc5f80, 0xaccec037])};

const store: Store = {
  // The store refuses paths of more than 64 characters, and ours hold a server's whole address.
  locate: (path) => ({directory: '.', name: bytesToHex(sha256(utf8ToBytes(path))).slice(0, 32)}),
  // The store has no shared memory, without which SQLite keeps a write-ahead log only for a single owner.
  settings: ['locking_mode = EXCLUSIVE'],
  keepsOrder: true,
  newStatement: () => new globalThis.expo.modules.SQLiteModule.NativeStatement(),
};

let started: Promise<void> | undefined;
const openedPaths = new Set<string>();

export const driver: SqliteDriver = {
  warmUpSqlite() {
    (started ??= start()).catch(() => undefined);
  },

  async openDriver(path) {
    await (started ??= start());
    if (openedPaths.add(path).size > USUAL_DATABASES) {
      // For the next start, so this opening need not fail with it.
      makePlaces(openedPaths.size).catch(() => undefined);
    }
    return openConnection(path, store);
  },

  async deleteDatabase(path) {
    await (started ??= start());
    const {directory, name} = store.locate(path);
    for (const ending of FILE_ENDINGS) {
      await deleteDatabaseAsync(name + ending, directory);
    }
  },
};

/** The worker sets itself up during its first call, and fails a second one that comes meanwhile. */
async function start() {
  await makePlaces(USUAL_DATABASES);
  const first = await openConnection(IN_MEMORY, store);
  await first.close();
}

/** Left alone, the store has places for three databases. It takes as a place each file that it finds at its start. */
async function makePlaces(databases: number) {
  const root = await navigator.storage.getDirectory();
  const folder = await root.getDirectoryHandle(STORE_FOLDER, {create: true});
  const length = databases * PLACES_A_DATABASE + SPARE_PLACES;
  const missing = new Set(Array.from({length}, (_, place) => `place${place}`));
  for await (const name of folder.keys()) {
    missing.delete(name);
  }
  await Promise.all([...missing].map((name) => makePlace(folder, name)));
}

/** A file without the header of a free place serves as well, but the store warns of each that it has to repair. */
async function makePlace(folder: FileSystemDirectoryHandle, name: string) {
  const file = await folder.getFileHandle(name, {create: true});
  if ('createWritable' in file) {
    const stream = await file.createWritable();
    await stream.write({type: 'write', ...FREE_PLACE_DIGEST});
    await stream.close();
  }
}
