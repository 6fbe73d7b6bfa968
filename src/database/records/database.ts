import type {Driver} from '@/platform/sqlite';

import {Changes} from './changes';
import {LiveQueries} from './live';
import {type Model, type ModelClass, ROW} from './model';
import {Table} from './query';
import {listOf, Reader} from './reading';
import type {Prepared, Row} from './row';
import {name, sql, type Sql, type Value} from './sql';
import {type Engine, RowStore} from './store';
import type {Tables} from './tables';
import {Turns} from './turns';
import {writeRows} from './writing';

export type DatabaseOptions = {
  name: string;
  driver: Driver;
  models: readonly ModelClass[];
  generateId: () => string;
};

/** An open database; `openDatabase` makes it. */
export class Database {
  readonly name: string;
  private readonly driver: Driver;
  private readonly engine: Engine;
  private readonly tables: Map<string, Table<Model>>;

  constructor({name, driver, models, generateId}: DatabaseOptions) {
    const turns = new Turns(name);
    this.name = name;
    this.driver = driver;
    this.engine = {
      database: this,
      turns,
      reader: new Reader(driver),
      live: new LiveQueries(turns),
      generateId,
      storeOf: (table) => this.table(table).selection.store,
      storesNamedIn: (statement) => this.storesNamedIn(statement),
    };
    this.tables = new Map(models.map((model) => [model.schema.name, new Table(new RowStore(model, this.engine))]));
  }

  table<N extends keyof Tables>(name: N): Table<Tables[N]>;
  table(name: string): Table<Model>;
  table(name: string): Table<Model> {
    const table = this.tables.get(name);
    if (!table) {
      throw new Error(`The database ${this.name} has no table ${name}`);
    }
    return table;
  }

  /**
   * Stores all that is prepared on the records, or nothing: then it throws, and they go back to what is stored.
   * It resolves when all observers have been told.
   */
  async write(records: readonly Model[]): Promise<void> {
    const rows = this.rowsOf(records);
    const handedOver = rows.map((row) => row.handOver());
    if (this.engine.turns.isClosed) {
      this.revert(rows, handedOver);
    }
    const {settled} = await this.engine.turns.write(async () => {
      const changes = await writeRows(this.driver, rows).catch((error: unknown) => {
        this.revert(rows, handedOver);
        throw error;
      });
      for (const change of changes) {
        change.row.store.memory?.forgetAnswers();
        change.row.store.ahead.forget(change);
      }
      return this.engine.live.tellOf(new Changes(changes));
    });
    await settled;
  }

  /** For a table that stays in memory: treats what is prepared on stored rows as if it were written. */
  async hold(records: readonly Model[]): Promise<void> {
    const {settled} = await this.engine.turns.write(() => {
      const changes = this.rowsOf(records).map((row) => {
        const before = row.stored;
        row.written(row.beginWrite(), row.current);
        return {row, before, after: row.stored};
      });
      return this.engine.live.tellOf(new Changes(changes));
    });
    await settled;
  }

  /** Gives up at once all that is prepared on the records, whoever prepared it. */
  async cancel(records: readonly Model[]): Promise<void> {
    const rows = this.rowsOf(records);
    const changed = rows.filter((row) => row.pending === 'update');
    rows.forEach((row) => row.cancel());
    await this.engine.live.tellOfReverted(changed).settled;
  }

  /**
   * Runs the caller's own statements as one transaction. In the tables that they name, all rows in use are read again.
   */
  async run(...statements: Sql[]): Promise<void> {
    const stores = [...new Set(statements.flatMap((statement) => this.storesNamedIn(statement)))];
    const {settled} = await this.engine.turns.write(async () => {
      await this.driver.write(statements);
      for (const {memory, ahead} of stores) {
        memory?.forgetAll();
        ahead.forgetAll();
      }
      const changes = [];
      for (const store of stores) {
        changes.push(await store.refresh());
      }
      return this.engine.live.tellOf(new Changes(changes.flat(), stores));
    });
    await settled;
  }

  /** The values of the one column that the statement selects. */
  select<T extends Value>(statement: Sql): Promise<T[]> {
    return this.engine.turns.read(() => this.engine.reader.ask(listOf(statement)));
  }

  emptyTables(names: readonly string[]): Promise<void> {
    return this.run(...names.map((table) => sql`DELETE FROM ${name(table)}`));
  }

  /** Compacts the database, or writes a compact copy of it to a path that must be free. */
  vacuum(intoPath?: string): Promise<void> {
    return this.engine.turns.write(() => this.driver.vacuum(intoPath));
  }

  /** Empties the log beside the database's file, which still holds deleted rows. The file overwrites them by itself. */
  eraseDeleted(): Promise<void> {
    return this.engine.turns.write(() => this.driver.emptyLog());
  }

  /** Reads and writes that have begun still finish. Observers get nothing more, and later reads and writes fail. */
  close(): Promise<void> {
    return this.engine.turns.close(() => this.driver.close());
  }

  /**
   * Before the app starts anew: lets the writes that have begun finish, and no others begin. These wait for ever, where
   * they would fail after `close`.
   */
  halt(): Promise<void> {
    return this.engine.turns.halt();
  }

  private revert(rows: readonly Row[], handedOver: readonly Prepared[]) {
    const changed = rows.filter((row) => row.pending === 'update');
    rows.forEach((row, place) => row.revert(handedOver[place]));
    this.engine.live.tellOfReverted(changed);
  }

  private rowsOf(records: readonly Model[]): Row[] {
    const rows = [...new Set(records)].map((record) => record[ROW]);
    const stranger = rows.find((row) => row.store.engine !== this.engine);
    if (stranger) {
      throw new Error(`A ${stranger.store.name} of another database was handed to ${this.name}`);
    }
    return rows;
  }

  private storesNamedIn({text}: Sql): RowStore[] {
    const words = new Set(text.toLowerCase().match(/\w+/g));
    return [...this.tables.values()]
      .filter(({name}) => words.has(name.toLowerCase()))
      .map(({selection}) => selection.store);
  }
}
