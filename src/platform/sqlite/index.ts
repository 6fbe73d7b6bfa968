import {driver} from './driver';

export {SqliteError} from './error';

export type Value = string | number | null;
export type Statement = {readonly text: string; readonly args: readonly Value[]};

/** One open database. Reads may run side by side; everything else expects to be alone. */
export interface Driver {
  /** The first value of the first row. */
  read(statement: Statement): Promise<Value>;
  /** Runs the statements as one transaction. */
  write(statements: readonly Statement[]): Promise<void>;
  /** Compacts the database, or writes a compact copy of it to a path that must be free. */
  vacuum(intoPath?: string): Promise<void>;
  /** Empties the log beside the file, which still contains deleted data until then. */
  emptyLog(): Promise<void>;
  close(): Promise<void>;
}

export interface SqliteDriver {
  loadSqlite: () => void;
  /** Gets SQLite going ahead of the first opening, which also reports a failure. Only after `claimApp`. */
  warmUpSqlite: () => void;
  openDriver: (path: string) => Promise<Driver>;
  /** Deletes a closed database with its side files. Does nothing when there is none. */
  deleteDatabase: (path: string) => Promise<void>;
}

export {IN_MEMORY} from './paths';

export const {loadSqlite, warmUpSqlite, openDriver, deleteDatabase} = driver;
