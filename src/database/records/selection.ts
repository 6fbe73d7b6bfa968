import type {Watch} from './changes';
import {AnyOf, type Condition, Has, isEqual, Test} from './conditions';
import type {Model} from './model';
import {listOf} from './reading';
import type {Row} from './row';
import {integer, isSql, joinSql, keyOf, sql, type Sql, toValue} from './sql';
import type {Field, RowStore} from './store';

const NO_LIMIT = -1;
const NOTHING = {};

/** All that a query says. */
export type Selection = {
  store: RowStore;
  conditions: ReadonlyArray<Condition<Model>>;
  order: ReadonlyArray<{field: Field; direction: 'asc' | 'desc'}>;
  limit?: number;
  offset?: number;
  /** A statement that the caller wrote. It selects the ids to start from, in their order. */
  chosenIds?: Sql;
};

/** Asks for rows, and knows all that can change the answer. */
export type Question = {
  /** Equal for questions that ask the same. */
  readonly key: string;
  /** The first one is that of the selected table. */
  readonly watches: readonly Watch[];
  /** Needs a turn. */
  rows(): Promise<Row[]>;
  /** The answer at once, where all its rows are in use. */
  rowsInUse(): Row[] | undefined;
};

export function questionOf(selection: Selection): Question {
  return simpleQuestionOf(selection) ?? new Compiled(selection);
}

/** Asks for the rows that hold one text in one column, like a post by its id or its files. Most questions are such. */
class RowsWith implements Question {
  readonly watches: readonly Watch[];

  constructor(
    private readonly store: RowStore,
    private readonly field: Field,
    private readonly text: string,
  ) {
    this.watches = [{store, columns: [field.index], key: {field, values: [text]}}];
  }

  get key(): string {
    return `${this.store.name} ${this.field.property} ${this.text}`;
  }

  /** An id need not be looked up first. */
  rows(): Promise<Row[]> {
    return isId(this.field) ? this.store.load([this.text]) : this.store.loadWith(this.field, this.text);
  }

  rowsInUse(): Row[] | undefined {
    const {store, field, text} = this;
    return (isId(field) ? store.loaded([text]) : undefined) ?? store.ahead.find(field, text);
  }
}

/** A selection as SQL. */
export class Compiled implements Question {
  watches: readonly Watch[] = [];
  /** Selects the ids. */
  private readonly statement: Sql;
  private readonly store: RowStore;
  private hasOwnSql = false;

  constructor(selection: Selection) {
    this.store = selection.store;
    this.statement = this.select(selection, selection.store.field('id'));
  }

  get key(): string {
    return keyOf(this.statement);
  }

  /** Needs a turn, like `ids` and `count`. */
  async rows(): Promise<Row[]> {
    if (this.isOfNoValues) {
      return [];
    }
    const {store} = this;
    const [ids] = store.memory ? await Promise.all([this.ids(), store.memory.fill()]) : [await this.ids()];
    return ids.length > 0 ? store.load(ids) : [];
  }

  rowsInUse(): Row[] | undefined {
    return this.isOfNoValues ? [] : undefined;
  }

  ids(): Promise<readonly string[]> {
    return this.ask(listOf(this.statement));
  }

  count(): Promise<number> {
    return this.ask(sql`SELECT count(*) FROM (${this.statement})`);
  }

  /** No value is in an empty list, so there is nothing to ask SQLite. */
  private get isOfNoValues(): boolean {
    return this.watches[0].key?.values.length === 0;
  }

  private ask<T>(question: Sql): Promise<T> {
    const {memory} = this.store;
    return memory && this.watches.length === 1
      ? memory.answer(question, () => this.read<T>(question))
      : this.read(question);
  }

  private read<T>(question: Sql): Promise<T> {
    const {reader} = this.store.engine;
    return this.hasOwnSql ? reader.ask(question) : reader.askTogether(question);
  }

  private select(selection: Selection, field: Field, {isOrdered = true} = {}): Sql {
    const {limit, offset} = selection;
    const watch = this.watch(selection.store, field);
    const rows = sql`SELECT ${field.path} FROM ${this.source(selection)} WHERE ${this.all(selection.conditions, watch)}`;
    if (!isCut(selection)) {
      return isOrdered ? sql`${rows} ORDER BY ${orderOf(selection, watch)}` : rows;
    }
    return sql`${rows} ORDER BY ${orderOf(selection, watch)} LIMIT ${integer(limit ?? NO_LIMIT)} OFFSET ${integer(offset ?? 0)}`;
  }

  private source({store, chosenIds}: Selection): Sql {
    if (!chosenIds) {
      return store.sqlName;
    }
    this.watchOwnSql(chosenIds, store);
    return sql`(SELECT value AS chosen_id, min(key) AS chosen_place FROM json_each((${listOf(chosenIds)})) GROUP BY value)
      CROSS JOIN ${store.sqlName} ON ${store.field('id').path} = chosen_id`;
  }

  private all(conditions: Selection['conditions'], watch: Watch): Sql {
    const parts = conditions.map((condition) => this.condition(condition, watch, {isRequired: true}));
    return parts.length > 0 ? joinSql(parts, ' AND ') : sql`TRUE`;
  }

  /** `isRequired`: every row of the answer meets the condition. That is not so for one of several alternatives. */
  private condition(condition: Condition<Model>, watch: Watch, {isRequired}: {isRequired: boolean}): Sql {
    if (isSql(condition)) {
      watch.columns = 'all';
      this.watchOwnSql(condition, watch.store);
      return sql`(${condition})`;
    }
    if (condition instanceof AnyOf) {
      const parts = condition.conditions.map((alternative) => this.condition(alternative, watch, {isRequired: false}));
      return parts.length > 0 ? sql`(${joinSql(parts, ' OR ')})` : sql`FALSE`;
    }
    if (condition instanceof Has) {
      return this.link(condition.selection, watch);
    }
    const parts = Object.entries(condition).map(([property, wanted]) => {
      const field = watch.store.field(property);
      const values = wanted instanceof Test ? wanted.values?.map(toValue) : [toValue(wanted)];
      addDecidingColumn(watch, field);
      if (isRequired && values && isBetterKey(field, watch)) {
        watch.key = {field, values};
      }
      return wanted instanceof Test ? wanted.on(field.path) : isEqual(field.path, toValue(wanted));
    });
    return parts.length > 0 ? joinSql(parts, ' AND ') : sql`TRUE`;
  }

  private link(other: Selection, watch: Watch): Sql {
    const association = watch.store.associationWith(other.store.name);
    const ours = watch.store.field(association.ours);
    const theirs = other.store.field(association.theirs);
    addDecidingColumn(watch, ours);
    const linked = this.select(other, theirs, {isOrdered: false});
    // A row's owner is looked up row by row: listing all owners would read every post to find a few threads.
    const canLookUp = association.type === 'belongs_to' && !isCut(other) && other.store !== watch.store;
    return canLookUp ? sql`EXISTS (${linked} AND ${theirs.path} = ${ours.path})` : sql`${ours.path} IN (${linked})`;
  }

  private watch(store: RowStore, selected: Field): Watch {
    const watch: Watch = {store, columns: [selected.index]};
    this.watches = this.watches.concat(watch);
    return watch;
  }

  private watchOwnSql(statement: Sql, {engine}: RowStore) {
    this.hasOwnSql = true;
    this.watches = this.watches.concat(engine.storesNamedIn(statement).map((store) => ({store, columns: 'all'})));
  }
}

/** Returns `undefined` when the selection asks for more than one text in one column. */
function simpleQuestionOf(selection: Selection): RowsWith | undefined {
  const {store, conditions, order, chosenIds} = selection;
  const condition: Readonly<Record<string, unknown>> = conditions.length === 1 && !chosenIds ? conditions[0] : NOTHING;
  const properties = Object.keys(condition);
  const wanted = condition[properties[0]];
  const text = wanted instanceof Test && wanted.values?.length === 1 ? wanted.values[0] : wanted;
  if (properties.length !== 1 || typeof text !== 'string') {
    return undefined;
  }
  const field = store.field(properties[0]);
  const isSimple = isId(field)
    ? selection.limit !== 0 && !selection.offset
    : // A table in memory remembers the answers to statements.
      !isCut(selection) && order.length === 0 && !store.memory;
  return isSimple ? new RowsWith(store, field, text) : undefined;
}

function isId({index}: Field): boolean {
  return index === 0;
}

function isCut({limit, offset}: Selection): boolean {
  return limit !== undefined || offset !== undefined;
}

/** Rows that sort alike stand in the order of their creation, reversed when the last column descends. */
function orderOf({store, order, chosenIds}: Selection, watch: Watch): Sql {
  const terms = order.map(({field, direction}) => {
    addDecidingColumn(watch, field);
    return direction === 'desc' ? sql`${field.path} DESC` : field.path;
  });
  const last = chosenIds ? sql`chosen_place` : store.creation;
  return joinSql(terms.concat(order.at(-1)?.direction === 'desc' ? sql`${last} DESC` : last), ', ');
}

function addDecidingColumn(watch: Watch, {index}: Field) {
  if (watch.columns !== 'all' && !watch.columns.includes(index)) {
    watch.columns = watch.columns.concat(index);
  }
}

function isBetterKey(field: Field, {key}: Watch): boolean {
  return !key || selectivity(field) > selectivity(key.field);
}

/** A guess at how few rows share one value: ids before other texts, texts before numbers and flags. */
function selectivity({property, column}: Field): number {
  return Number(property === 'id') + Number(/^id$|Id$/.test(property)) + Number(column.type === 'string');
}
