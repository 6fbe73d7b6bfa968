import type {Row, Values} from './row';
import type {Value} from './sql';
import type {Field, RowStore} from './store';

/** A created row has no values before, a destroyed one none after. */
export type Change = {row: Row; before?: Values; after?: Values};

/** Columns by their place among a row's values. */
export type ColumnSet = readonly number[] | 'all';

/** How the answer of a query depends on one table. */
export type Watch = {
  store: RowStore;
  /** The columns that decide the answer: those in conditions, in the order and on either side of a join. */
  columns: ColumnSet;
  /** A row matters only while this column holds one of these values. */
  key?: {field: Field; values: readonly Value[]};
};

const NONE: readonly Change[] = [];

/** What one write has changed. */
export class Changes {
  private readonly byStore = new Map<RowStore, Change[]>();
  private readonly byKey = new Map<Field, Map<Value | undefined, Change[]>>();

  /** In the tables that `unknown` names, rows that are not in use may have changed as well. */
  constructor(
    readonly all: readonly Change[],
    private readonly unknown: readonly RowStore[] = [],
  ) {
    all.forEach((change) => append(this.byStore, change.row.store, change));
  }

  /** A wrong yes costs one read; a wrong no would hide a row. */
  mayChangeAnswer(watch: Watch): boolean {
    return this.unknown.includes(watch.store) || this.within(watch).some((change) => affects(change, watch.columns));
  }

  /** The changes of rows that held the watch's key before or after. One may be listed twice. */
  within({store, key}: Watch): readonly Change[] {
    const changes = this.byStore.get(store);
    if (!changes || !key) {
      return changes ?? NONE;
    }
    const groups = this.byKey.get(key.field) ?? this.groupBy(key.field, changes);
    const {values} = key;
    return values.length === 1 ? (groups.get(values[0]) ?? NONE) : values.flatMap((value) => groups.get(value) ?? NONE);
  }

  /** Groups the changes once for all queries, so that each query costs one look-up, however many rows were written. */
  private groupBy(field: Field, changes: readonly Change[]) {
    const groups = new Map<Value | undefined, Change[]>();
    for (const change of changes) {
      const [before, after] = [change.before?.[field.index], change.after?.[field.index]];
      append(groups, after, change);
      if (before !== undefined && before !== after) {
        append(groups, before, change);
      }
    }
    this.byKey.set(field, groups);
    return groups;
  }
}

export function affects({before, after}: Change, columns: ColumnSet): boolean {
  return !before || !after || columns === 'all' || columns.some((index) => before[index] !== after[index]);
}

export function append<K, V>(lists: Map<K, V[]>, key: K, value: V) {
  const list = lists.get(key);
  if (list) {
    list.push(value);
  } else {
    lists.set(key, [value]);
  }
}
