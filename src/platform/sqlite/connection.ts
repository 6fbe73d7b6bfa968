import {openDatabaseAsync, type SQLiteDatabase, type SQLiteStatement} from 'expo-sqlite';

import {fromExpoError} from './error';
import type {Driver, Statement, Value} from './index';
import {IN_MEMORY} from './paths';

const FILE_SETTINGS = ['journal_mode = WAL', 'synchronous = NORMAL', 'cache_size = -16000'];
const MAX_IDLE_STATEMENTS = 200;

export type Store = {
  /** Where SQLite itself finds the file of a path. */
  locate(path: string): {directory: string; name: string};
  /** Set on each file before the common settings. */
  settings: readonly string[];
};

/** The driver that phone and browser share. */
export async function openConnection(path: string, store: Store): Promise<Driver> {
  const {directory, name} = path === IN_MEMORY ? {directory: undefined, name: path} : store.locate(path);
  // Without a new connection, a second database in memory would have the tables of the first.
  const database = await openDatabaseAsync(name, {useNewConnection: true}, directory).catch(throwWithCode);
  try {
    if (path !== IN_MEMORY) {
      await database.execAsync([...store.settings, ...FILE_SETTINGS].map((setting) => `PRAGMA ${setting};`).join(''));
    }
  } catch (error) {
    await database.closeAsync();
    throwWithCode(error);
  }
  return new Connection(database, store);
}

class Connection implements Driver {
  /** By their text, the longest unused first. A statement serves one caller at a time, who takes it out. */
  private readonly idle = new Map<string, SQLiteStatement>();
  private readonly resets = new Set<Promise<void>>();

  constructor(
    private readonly database: SQLiteDatabase,
    private readonly store: Store,
  ) {}

  async read({text, args}: Statement): Promise<Value> {
    const prepared = await this.take(text);
    try {
      const result = await prepared.executeForRawResultAsync<Record<string, Value>>([...args]);
      const row = await result.getFirstAsync();
      const reset: Promise<void> = result
        .resetAsync()
        .then(
          () => this.keep(text, prepared),
          () => discard(prepared),
        )
        .finally(() => this.resets.delete(reset));
      this.resets.add(reset);
      return row?.[0] ?? null;
    } catch (error) {
      await discard(prepared);
      throwWithCode(error);
    }
  }

  async write(statements: readonly Statement[]) {
    await Promise.all(this.resets);
    if (statements.length === 1) {
      return this.execute(statements[0]);
    }
    await this.execute({text: 'BEGIN', args: []});
    try {
      // One by one, since calls may overtake each other on Android.
      for (const statement of statements) {
        await this.execute(statement);
      }
      await this.execute({text: 'COMMIT', args: []});
    } catch (error) {
      // After some failures, a full disk among them, SQLite has rolled back by itself.
      if (await this.database.isInTransactionAsync()) {
        await this.execute({text: 'ROLLBACK', args: []});
      }
      throw error;
    }
  }

  vacuum(intoPath?: string) {
    if (intoPath === undefined) {
      return this.write([{text: 'VACUUM', args: []}]);
    }
    const {directory, name} = this.store.locate(intoPath);
    return this.write([{text: 'VACUUM INTO ?', args: [`${directory}/${name}`]}]);
  }

  async close() {
    await Promise.all(this.resets);
    await Promise.all([...this.idle.values()].map(discard));
    this.idle.clear();
    await this.database.closeAsync().catch(throwWithCode);
  }

  private async execute({text, args}: Statement) {
    const prepared = await this.take(text);
    try {
      await prepared.executeAsync([...args]);
    } catch (error) {
      await discard(prepared);
      throwWithCode(error);
    }
    await this.keep(text, prepared);
  }

  private async take(text: string): Promise<SQLiteStatement> {
    const prepared = this.idle.get(text);
    this.idle.delete(text);
    return prepared ?? this.database.prepareAsync(text).catch(throwWithCode);
  }

  private async keep(text: string, prepared: SQLiteStatement) {
    if (this.idle.has(text)) {
      return discard(prepared);
    }
    this.idle.set(text, prepared);
    if (this.idle.size > MAX_IDLE_STATEMENTS) {
      const [[oldestText, oldest]] = this.idle;
      this.idle.delete(oldestText);
      await discard(oldest);
    }
  }
}

/** Finalising repeats the error of the statement's last run, which its caller has had already. */
function discard(prepared: SQLiteStatement): Promise<void> {
  return prepared.finalizeAsync().catch(() => undefined);
}

function throwWithCode(error: unknown): never {
  throw fromExpoError(error);
}
