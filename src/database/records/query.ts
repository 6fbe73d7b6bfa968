import type {Observable} from 'rxjs';

import type {Condition} from './conditions';
import {firstOf, recordsOf} from './live';
import type {Editable, Model, PropertyOf} from './model';
import {Compiled, questionOf, type Selection} from './selection';
import type {Sql} from './sql';
import type {Engine, RowStore} from './store';

/** Describes rows of one table. Building it reads nothing, and each step gives a new query. */
export class Query<M extends Model> {
  constructor(readonly selection: Selection) {}

  where(...conditions: Array<Condition<M>>): Query<M> {
    return this.with({conditions: this.selection.conditions.concat(conditions)});
  }

  sortBy(column: PropertyOf<M>, direction: 'asc' | 'desc' = 'asc'): Query<M> {
    return this.with({order: [...this.selection.order, {field: this.selection.store.field(column), direction}]});
  }

  take(limit: number): Query<M> {
    return this.with({limit});
  }

  skip(offset: number): Query<M> {
    return this.with({offset});
  }

  fetch(): Promise<M[]> {
    return this.engine.turns.read(async () => recordsOf(await questionOf(this.selection).rows()) as M[]);
  }

  async fetchFirst(): Promise<M | undefined> {
    return (await this.first().fetch()).at(0);
  }

  fetchIds(): Promise<string[]> {
    return this.engine.turns.read(async () => [...(await new Compiled(this.selection).ids())]);
  }

  fetchCount(): Promise<number> {
    return this.engine.turns.read(() => new Compiled(this.selection).count());
  }

  /** Emits at once, then when a row enters, leaves or moves, and when one of `columns` changes in a row of the list. */
  observe(columns?: ReadonlyArray<PropertyOf<M>>): Observable<M[]> {
    const indexes = columns?.map((column) => this.selection.store.field(column).index);
    return this.engine.live.observeQuery(questionOf(this.selection), recordsOf, indexes) as Observable<M[]>;
  }

  /** The first row, or `undefined` while there is none; again after each change of it. */
  observeFirst(): Observable<M | undefined> {
    const question = questionOf(this.first().selection);
    return this.engine.live.observeQuery(question, firstOf, 'all') as Observable<M | undefined>;
  }

  async destroyAllPermanently(): Promise<void> {
    const records = await this.fetch();
    await this.engine.database.write(records.map((record) => record.prepareDestroyPermanently()));
  }

  protected get engine(): Engine {
    return this.selection.store.engine;
  }

  protected with(changes: Partial<Selection>): Query<M> {
    return new Query({...this.selection, ...changes});
  }

  private first(): Query<M> {
    return this.take(this.selection.limit === 0 ? 0 : 1);
  }
}

/** The query of all rows of a table. It can also create new ones. */
export class Table<M extends Model> extends Query<M> {
  constructor(store: RowStore) {
    super({store, conditions: [], order: []});
  }

  get name(): string {
    return this.selection.store.name;
  }

  /** Rejects when there is no such row. */
  async find(id: string): Promise<M> {
    const [row] = await this.engine.turns.read(() => this.selection.store.load([id]));
    if (!row) {
      throw new Error(`${this.name} has no row ${id}`);
    }
    return row.record as M;
  }

  /** The stored rows among these ids, in their order. Rows that are in use are not read again. */
  async findAll(ids: readonly string[]): Promise<M[]> {
    return recordsOf(await this.engine.turns.read(() => this.selection.store.load(ids))) as M[];
  }

  /**
   * Reads all rows that hold one of these texts in the column, before they are asked for text by text. Whoever then
   * observes the rows of a single text gets them at once, even when there are none.
   */
  readAhead(column: PropertyOf<M>, texts: readonly string[]): Promise<void> {
    const {store} = this.selection;
    return this.engine.turns.read(() => store.readAhead(store.field(column), texts));
  }

  /** The rows whose ids the statement selects as its only column, in its order. */
  select(ids: Sql): Query<M> {
    return this.with({chosenIds: ids});
  }

  /** The row with this id that is prepared, perhaps by somebody else, but not stored yet. */
  beingCreated(id: string): M | undefined {
    const row = this.selection.store.rowInUse(id);
    return row?.pending === 'create' ? (row.record as M) : undefined;
  }

  /** Unless `fill` sets the id, one is generated. If that row is stored already, the set columns update it. */
  prepareCreate(fill: (row: Editable<M>) => void): M {
    return this.selection.store.prepareCreate(fill) as M;
  }
}
