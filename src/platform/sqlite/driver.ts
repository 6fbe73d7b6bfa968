import {requireNativeModule} from 'expo';
import {deleteDatabaseAsync, openDatabaseAsync, type SQLiteDatabase} from 'expo-sqlite';

import {fromExpoError} from './error';
import type {Driver, SqliteDriver, Statement, Value} from './index';
import {FILE_ENDINGS, IN_MEMORY} from './paths';
import {FILE_SETTINGS, MAX_IDLE_STATEMENTS} from './settings';
import {writeTogether} from './transaction';

// With the package's own wrappers, each read takes three calls one after the other. These are the objects behind them.
type NativeDatabase = SQLiteDatabase['nativeDatabase'];
type Prepared = Parameters<NativeDatabase['prepareAsync']>[0];

export const driver: SqliteDriver = {
  loadSqlite() {},
  warmUpSqlite() {},
  openDriver,

  async deleteDatabase(path) {
    const {directory, name} = locate(path);
    for (const ending of FILE_ENDINGS) {
      await deleteDatabaseAsync(name + ending, directory).catch(ignoreMissing);
    }
  },
};

async function openDriver(path: string): Promise<Driver> {
  const {directory, name} = path === IN_MEMORY ? {directory: undefined, name: path} : locate(path);
  // Without a new connection, a second database in memory would have the tables of the first.
  const database = await openDatabaseAsync(name, {useNewConnection: true}, directory).catch(throwWithCode);
  const connection = new Connection(database.nativeDatabase);
  try {
    if (path !== IN_MEMORY) {
      await database.execAsync(FILE_SETTINGS.map((setting) => `PRAGMA ${setting};`).join(''));
    }
  } catch (error) {
    // The error of `execAsync` has no code. A statement meets the same damage, and its error has one.
    await connection.read({text: 'PRAGMA schema_version', args: []}).finally(() => connection.close());
    throwWithCode(error);
  }
  return connection;
}

class Connection implements Driver {
  /** Prepared statements by text, the longest unused first. Each serves one caller at a time, who takes it out. */
  private readonly idle = new Map<string, Prepared>();
  private readonly resets = new Set<Promise<void>>();

  constructor(private readonly database: NativeDatabase) {}

  async read(statement: Statement): Promise<Value> {
    const {prepared, value} = await this.run(statement);
    const reset: Promise<void> = prepared
      .resetAsync(this.database)
      .then(
        () => this.keep(statement.text, prepared),
        () => this.discard(prepared),
      )
      .finally(() => this.resets.delete(reset));
    this.resets.add(reset);
    return value;
  }

  async write(statements: readonly Statement[]) {
    await Promise.all(this.resets);
    const isOpen = () => this.database.isInTransactionAsync();
    await writeTogether(statements, (statement) => this.execute(statement), isOpen);
  }

  vacuum(intoPath?: string) {
    if (intoPath === undefined) {
      return this.write([{text: 'VACUUM', args: []}]);
    }
    const {directory, name} = locate(intoPath);
    return this.write([{text: 'VACUUM INTO ?', args: [`${directory}/${name}`]}]);
  }

  async emptyLog() {
    await Promise.all(this.resets);
    await this.read({text: 'PRAGMA wal_checkpoint(TRUNCATE)', args: []});
  }

  async close() {
    await Promise.all(this.resets);
    await Promise.all([...this.idle.values()].map((prepared) => this.discard(prepared)));
    this.idle.clear();
    await this.database.closeAsync().catch(throwWithCode);
  }

  private async execute(statement: Statement) {
    const {prepared} = await this.run(statement);
    await this.keep(statement.text, prepared);
  }

  /** Gives the first value of the first row, and the statement, which is the caller's until it is kept. */
  private async run({text, args}: Statement): Promise<{prepared: Prepared; value: Value}> {
    const kept = this.idle.get(text);
    this.idle.delete(text);
    const prepared: Prepared = kept ?? new (requireNativeModule('ExpoSQLite').NativeStatement)();
    if (!kept) {
      await this.database.prepareAsync(prepared, text).catch(throwWithCode);
    }
    try {
      const {firstRowValues} = await prepared.runAsync(this.database, Object.fromEntries(args.entries()), {}, true);
      return {prepared, value: firstRowValues[0] ?? null};
    } catch (error) {
      await this.discard(prepared);
      throwWithCode(error);
    }
  }

  private async keep(text: string, prepared: Prepared) {
    if (this.idle.has(text)) {
      return this.discard(prepared);
    }
    this.idle.set(text, prepared);
    if (this.idle.size > MAX_IDLE_STATEMENTS) {
      const [[oldestText, oldest]] = this.idle;
      this.idle.delete(oldestText);
      await this.discard(oldest);
    }
  }

  /** Finalising repeats the error of the statement's last run, which its caller has had already. */
  private discard(prepared: Prepared): Promise<void> {
    return prepared.finalizeAsync(this.database).catch(() => undefined);
  }
}

function throwWithCode(error: unknown): never {
  throw fromExpoError(error);
}

function locate(path: string) {
  const plain = path.replace(/^file:\/\//, '');
  const slash = plain.lastIndexOf('/');
  return {directory: plain.slice(0, slash), name: plain.slice(slash + 1)};
}

function ignoreMissing(error: unknown) {
  if (!(error instanceof Error && error.message.includes('not found'))) {
    throw error;
  }
}
