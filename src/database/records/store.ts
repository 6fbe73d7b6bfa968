import {oncePer} from '@/utils/functions';

import {RowsAhead} from './ahead';
import type {Change} from './changes';
import {type Column, string} from './columns';
import type {Database} from './database';
import type {LiveQueries} from './live';
import {TableMemory} from './memory';
import {type Association, EDITABLE, type Model, type ModelClass} from './model';
import {listOf, type Reader} from './reading';
import {areEqual, Row, type Values} from './row';
import {joinSql, name, sql, type Sql, type Value} from './sql';
import type {Turns} from './turns';

const FIRST_SWEEP_SIZE = 1024;

export type Field = {
  property: string;
  /** Its place among a row's values. */
  index: number;
  column: Column;
  /** `"Post"."channel_id"` */
  path: Sql;
};

/** What the tables of one database share. */
export type Engine = {
  database: Database;
  turns: Turns;
  reader: Reader;
  live: LiveQueries;
  generateId(): string;
  storeOf(table: string): RowStore;
  storesNamedIn(statement: Sql): RowStore[];
};

/** The layout of one table, and those of its rows that are in use. */
export class RowStore {
  readonly name: string;
  readonly sqlName: Sql;
  /** Sorting by this puts rows in the order of their creation. */
  readonly creation: Sql;
  readonly fields: readonly Field[];
  /** Set only for a table that stays in memory. */
  readonly memory: TableMemory | undefined;
  readonly ahead = new RowsAhead();

  private readonly fieldsByProperty: Map<string, Field>;
  private readonly selectRows: Sql;
  /**
   * The statement is built once for each column: every post that is drawn asks with it for its files and its reactions.
   */
  private readonly selectIdsBy = oncePer(({path}: Field) => {
    const [id] = this.fields;
    return listOf(sql`SELECT ${id.path} FROM ${this.sqlName} WHERE ${path} = ${''} ORDER BY ${this.creation}`).text;
  });
  private readonly inUse = new Map<string, WeakRef<Row>>();
  private sweepSize = FIRST_SWEEP_SIZE;

  constructor(
    readonly model: ModelClass,
    readonly engine: Engine,
  ) {
    this.name = model.schema.name;
    this.sqlName = name(this.name);
    this.creation = sql`${this.sqlName}.rowid`;
    this.fields = Object.entries<Column>({id: string, ...model.schema.columns}).map(([property, column], index) => ({
      property,
      index,
      column,
      path: sql`${this.sqlName}.${name(property)}`,
    }));
    this.fieldsByProperty = new Map(this.fields.map((field) => [field.property, field]));
    const paths = this.fields.map(({path}) => path);
    this.selectRows = sql`SELECT json_group_array(json_array(${joinSql(paths, ', ')})) FROM ${this.sqlName}`;
    this.memory = model.staysInMemory ? new TableMemory(() => this.readAll()) : undefined;
  }

  field(property: string): Field {
    const field = this.fieldsByProperty.get(property);
    if (!field) {
      throw new Error(`${this.name} has no column ${property}`);
    }
    return field;
  }

  /** It is enough that one of the two models declares the association. */
  associationWith(table: string): Association {
    const own = this.model.associations[table];
    if (own) {
      return own;
    }
    const back = this.engine.storeOf(table).model.associations[this.name];
    if (!back) {
      throw new Error(`${this.name} has no association with ${table}`);
    }
    return {type: back.type === 'has_many' ? 'belongs_to' : 'has_many', ours: back.theirs, theirs: back.ours};
  }

  prepareCreate(fill: (row: Model[typeof EDITABLE]) => void): Model {
    const draft = new Row(this, this.fields.map(leaveUnset));
    draft.edit(() => fill(draft.record[EDITABLE]));
    if (draft.current[0] === undefined) {
      draft.current = [this.engine.generateId(), ...draft.current.slice(1)];
    }
    const row = this.rowInUse(draft.id) ?? this.remember(draft);
    row.prepareCreate(draft.current);
    return row.record;
  }

  /** The stored rows among these ids, in their order. Only those that are not in use are read. Needs a turn. */
  async load(ids: readonly string[]): Promise<Row[]> {
    if (this.memory) {
      await this.memory.fill();
      return ids.map((id) => this.rowInUse(id)).filter((row): row is Row => row?.isStored === true);
    }
    const known = ids.map((id) => this.rowInUse(id));
    const missing = ids.filter((_, place) => !known[place]?.isStored);
    const read = missing.length > 0 ? await this.read(missing) : undefined;
    const rows: Row[] = [];
    ids.forEach((id, place) => {
      const values = read?.get(id);
      const row = values ? this.adopt(id, values) : known[place];
      if (row?.isStored) {
        rows.push(row);
      }
    });
    return rows;
  }

  /** Returns at once what `load` would, if all of these rows are in use. */
  loaded(ids: readonly string[]): Row[] | undefined {
    const rows = ids.map((id) => this.rowInUse(id)).filter((row): row is Row => row?.isStored === true);
    return rows.length === ids.length ? rows : undefined;
  }

  /** The rows that hold this text, in the order of their creation. Needs a turn. */
  async loadWith(field: Field, text: string): Promise<Row[]> {
    const ids = await this.engine.reader.askTogether<string[]>({text: this.selectIdsBy(field), args: [text]});
    return ids.length > 0 ? this.load(ids) : [];
  }

  /** Reads all rows that hold one of the texts, unless they are known already. Needs a turn. */
  async readAhead(field: Field, texts: readonly string[]): Promise<void> {
    const unknown = texts.filter((text) => !this.ahead.find(field, text));
    if (unknown.length > 0) {
      const [id] = this.fields;
      const ids = await this.engine.reader.ask<string[]>(
        listOf(sql`SELECT ${id.path} FROM ${this.sqlName} WHERE ${field.path} IN ${unknown} ORDER BY ${this.creation}`),
      );
      this.ahead.keep(field, unknown, ids.length > 0 ? await this.load(ids) : []);
    }
  }

  /** Reads the rows in use again, after a statement may have changed them. Needs a write's turn. */
  async refresh(): Promise<Change[]> {
    const rows = [...this.inUse.values()].flatMap((reference) => reference.deref() ?? []);
    const read = await this.read(rows.map(({id}) => id));
    return rows.flatMap((row) => {
      const before = row.isStored ? row.stored : undefined;
      const after = read.get(row.id);
      if (areEqual(before ?? [], after ?? [])) {
        return [];
      }
      if (after) {
        row.found(after);
      } else {
        row.vanished();
      }
      return {row, before, after};
    });
  }

  private async read(ids: readonly string[]): Promise<Map<Value, Values>> {
    const rows = await this.engine.reader.askTogether<Value[][]>(
      sql`${this.selectRows} WHERE ${this.fields[0].path} IN ${ids}`,
    );
    return new Map(rows.map((values) => [values[0], values]));
  }

  private async readAll() {
    const rows = await this.engine.reader.ask<Value[][]>(this.selectRows);
    rows.forEach((values) => this.adopt(String(values[0]), values));
  }

  private adopt(id: string, values: Values): Row {
    const row = this.rowInUse(id) ?? this.remember(new Row(this, values));
    if (!row.isStored) {
      row.found(values);
    }
    return row;
  }

  rowInUse(id: string): Row | undefined {
    return this.inUse.get(id)?.deref();
  }

  private remember(row: Row): Row {
    if (this.inUse.size >= this.sweepSize) {
      this.inUse.forEach((reference, id) => reference.deref() ?? this.inUse.delete(id));
      this.sweepSize = Math.max(FIRST_SWEEP_SIZE, 2 * this.inUse.size);
    }
    this.inUse.set(row.id, new WeakRef(row));
    this.memory?.hold(row);
    return row;
  }
}

function leaveUnset() {
  return undefined;
}
