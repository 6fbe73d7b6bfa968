import type {Observable} from 'rxjs';

import {emptyFunction} from '@/utils/functions';

import type {Column, Columns, TableSchema} from './columns';
import type {Database} from './database';
import type {Query} from './query';
import type {Pending, Row} from './row';
import type {Tables} from './tables';

export const ROW = Symbol('row');
export const EDITABLE = Symbol('editable');

type Identified = {id: string};
type ValuesOf<C extends Columns> = Identified & {[P in keyof C]: C[P] extends Column<infer T> ? T : never};

/** A record as a fill function sees it: its id and its columns, which can be set. */
export type Editable<M extends Model> = M[typeof EDITABLE];
export type PropertyOf<M extends Model> = keyof Editable<M> & string;

/** Links a row to those rows of another table whose column `theirs` equals its own column `ours`. */
export type Association = {type: 'belongs_to' | 'has_many'; ours: string; theirs: string};

export type ModelClass<M extends Model = Model> = {
  new (row: Row): M;
  readonly schema: TableSchema;
  readonly associations: Record<string, Association>;
  /**
   * For a small table that is asked often and written seldom: the table and the answer to each question are read once.
   */
  readonly staysInMemory: boolean;
};

/** The one live object of a row. It changes in place, so compare its values, never the record. */
export class Model<Values extends Identified = Identified> {
  readonly [ROW]: Row;

  constructor(row: Row) {
    this[ROW] = row;
  }

  get id(): string {
    return this[ROW].id;
  }

  get database(): Database {
    return this[ROW].store.engine.database;
  }

  /** What the next write of this record would do. */
  get pending(): Pending | undefined {
    return this[ROW].pending;
  }

  /** The properties that hold a prepared value. */
  get changedColumns(): string[] {
    return this[ROW].changedColumns;
  }

  /** A different object whenever a value has changed. */
  get version(): unknown {
    return this[ROW].current;
  }

  get [EDITABLE](): Values {
    // `model` has put a getter and a setter for each of these values on the prototype.
    return this as Identified as Values;
  }

  /** Emits the record at once and after each change; completes when the row is destroyed. */
  observe(): Observable<this> {
    const row = this[ROW];
    return row.store.engine.live.observeRow(row) as Observable<this>;
  }

  /**
   * Calls `tell` after each change until the returned function is called. This is lighter than a stream, and each post
   * on the screen has several records.
   */
  onChange(tell: () => void): () => void {
    const row = this[ROW];
    return row.store.engine.live.listenTo(row, {next: tell, complete: emptyFunction});
  }

  /** The change shows at once. The caller has to write or cancel it. */
  prepareUpdate(fill: (row: Editable<this>) => void): this {
    this[ROW].prepareUpdate(() => fill(this[EDITABLE]));
    return this;
  }

  prepareDestroyPermanently(): this {
    this[ROW].prepareDestroy();
    return this;
  }

  async update(fill: (row: Editable<this>) => void): Promise<this> {
    await this.database.write([this.prepareUpdate(fill)]);
    return this;
  }

  destroyPermanently(): Promise<void> {
    return this.database.write([this.prepareDestroyPermanently()]);
  }

  /** The rows of an associated table that are linked to this one. */
  protected related<N extends keyof Tables>(table: N): Query<Tables[N]>;
  protected related(table: string): Query<Model> {
    const row = this[ROW];
    const {ours, theirs} = row.store.associationWith(table);
    return this.database.table(table).where({[theirs]: row.get(row.store.field(ours).index)});
  }
}

/** The base class of a table's model, with one read-only property for each column. */
export function model<C extends Columns>(
  schema: TableSchema<C>,
): ModelClass<Model<ValuesOf<C>> & Readonly<ValuesOf<C>>>;
export function model(schema: TableSchema): ModelClass {
  class TableModel extends Model {
    static readonly schema = schema;
    static readonly associations = {};
    static readonly staysInMemory = false;
  }
  ['id', ...Object.keys(schema.columns)].forEach((property, index) => {
    Object.defineProperty(TableModel.prototype, property, {
      get(this: Model) {
        return this[ROW].get(index);
      },
      set(this: Model, value: unknown) {
        this[ROW].set(index, value);
      },
    });
  });
  return TableModel;
}

/** `key` is the property of this table that holds the other row's id. */
export function belongsTo(key: string): Association {
  return {type: 'belongs_to', ours: key, theirs: 'id'};
}

/** `foreignKey` is the property of the other table that holds this row's id. */
export function hasMany(foreignKey: string): Association {
  return {type: 'has_many', ours: 'id', theirs: foreignKey};
}
