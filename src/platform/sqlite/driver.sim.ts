import NodeDatabase from 'better-sqlite3';

import {SqliteError} from './error';
import type {Driver, SqliteDriver, Statement, Value} from './index';
import {IN_MEMORY} from './paths';

const PAGE_SIZE = 4096;
const GENERAL_ERROR = 1;
const CODES: Record<string, number> = {READONLY: 8, IOERR: 10, CORRUPT: 11, FULL: 13, CONSTRAINT: 19, NOTADB: 26};

/** The simulated disk. A file gets its contents when its database is closed. */
const files = new Map<string, Buffer>();
let nextWriteFailure: SqliteError | undefined;
/** How many more writes the simulated disk takes. */
let room = Infinity;
let canDelete = true;

export const control = {
  exists: (path: string) => files.has(path),

  /** Damages a closed database: its header, so that opening fails with 26, or its rows, so that reads fail with 11. */
  spoil(path: string, part: 'header' | 'rows') {
    const contents = files.get(path);
    if (!contents) {
      throw new Error(`There is no database at ${path}`);
    }
    for (const page of part === 'header' ? [1] : rootPagesOf(contents)) {
      contents.fill(0xff, (page - 1) * PAGE_SIZE, page * PAGE_SIZE);
    }
  },

  failNextWrite(code = CODES.FULL) {
    nextWriteFailure = new SqliteError(code, 'simulated failure');
  },

  /** While the device is full, every write fails. `after` gives how many still succeed. */
  setFull(value: boolean, {after = 0} = {}) {
    room = value ? after : Infinity;
  },

  refuseDeletions() {
    canDelete = false;
  },

  reset() {
    files.clear();
    canDelete = true;
    nextWriteFailure = undefined;
    room = Infinity;
  },
};

export const driver: SqliteDriver = {
  loadSqlite() {},
  warmUpSqlite() {},

  openDriver: (path) => answer(() => open(path)),

  async deleteDatabase(path) {
    if (!canDelete) {
      throw new Error('The file is in use');
    }
    files.delete(path);
  },
};

function open(path: string): Driver {
  const contents = files.get(path);
  const database = new NodeDatabase(contents?.length ? contents : IN_MEMORY);
  if (path !== IN_MEMORY && !contents) {
    files.set(path, Buffer.alloc(0));
  }

  const prepared = new Map<string, NodeDatabase.Statement<Value[], Value>>();
  function prepare(text: string) {
    const statement = prepared.get(text) ?? database.prepare<Value[], Value>(text);
    prepared.set(text, statement);
    return statement;
  }

  let isChanged = false;
  const write = database.transaction((statements: readonly Statement[]) => {
    statements.forEach(({text, args}) => prepare(text).run(...args));
    throwPlannedFailure();
    isChanged = true;
  });

  return {
    read: ({text, args}) =>
      answer(
        () =>
          prepare(text)
            .pluck()
            .get(...args) ?? null,
      ),
    write: (statements) => answer(() => write(statements)),
    vacuum: (intoPath) =>
      answer(() => {
        if (intoPath === undefined) {
          database.exec('VACUUM');
        } else if (files.has(intoPath)) {
          throw new SqliteError(GENERAL_ERROR, 'output file already exists');
        } else {
          files.set(intoPath, database.serialize());
        }
      }),
    emptyLog: () => Promise.resolve(),
    close: () =>
      answer(() => {
        if (isChanged && files.has(path)) {
          files.set(path, database.serialize());
        }
        database.close();
      }),
  };
}

function rootPagesOf(contents: Buffer): number[] {
  return new NodeDatabase(contents).prepare<[], number>('SELECT rootpage FROM sqlite_schema').pluck().all();
}

function throwPlannedFailure() {
  const failure = nextWriteFailure ?? (room > 0 ? undefined : new SqliteError(CODES.FULL, 'simulated failure'));
  nextWriteFailure = undefined;
  if (failure) {
    throw failure;
  }
  room -= 1;
}

async function answer<T>(work: () => T): Promise<T> {
  try {
    return work();
  } catch (error) {
    throw withCode(error);
  }
}

/**
 * Gives an error of the addon the code that a phone's has. Looks at fields, not at the class: under Jest, the addon's
 * errors belong to the first test file that loaded it.
 */
function withCode(error: unknown): unknown {
  const {code, message}: {code?: unknown; message: string} = Object(error);
  return typeof code === 'string' ? new SqliteError(CODES[code.split('_')[1]] ?? GENERAL_ERROR, message) : error;
}
