import type {Model} from './model';
import type {Value} from './sql';
import type {RowStore} from './store';

export type Pending = 'create' | 'update' | 'destroy';

/** The id, then the columns in the order of the schema. A row that is being made has holes where nobody set a value. */
export type Values = ReadonlyArray<Value | undefined>;

/**
 * What was prepared on a row at one moment. Each create and destruction is an object, which tells it from a later one.
 */
export type Prepared = {values: Values; creation?: object; destruction?: {isHandedOver: boolean}};

/** What stands behind a record: its stored values, and what is prepared on top of them. */
export class Row {
  readonly record: Model;
  isStored = false;
  /** The values in the database. A deleted row keeps its last ones, since screens may still draw them. */
  stored: Values;
  /** The same array as `stored` while no column is changed. Outside a fill function it is replaced, never changed. */
  current: Values;

  private creation: Prepared['creation'];
  private destruction: Prepared['destruction'];
  /** The values that the running write took from this row. */
  private seen: Values = [];
  private editing: Array<Value | undefined> | undefined;
  private hasFixedId = false;
  private parsed: Array<{text: Value | undefined; value: unknown} | undefined> | undefined;

  constructor(
    readonly store: RowStore,
    values: Values,
  ) {
    this.stored = values;
    this.current = values;
    this.record = new store.model(this);
  }

  get id(): string {
    return String(this.current[0]);
  }

  get pending(): Pending | undefined {
    if (this.destruction) {
      return this.creation ? 'create' : 'destroy';
    }
    if (!this.isStored) {
      return this.creation && 'create';
    }
    return this.current === this.stored ? undefined : 'update';
  }

  get isBeingDestroyed(): boolean {
    return this.destruction !== undefined;
  }

  get changedColumns(): string[] {
    const before = this.pending === 'create' ? [] : this.stored;
    return this.store.fields
      .filter(({index}) => index > 0 && this.current[index] !== before[index])
      .map(({property}) => property);
  }

  get(index: number): unknown {
    const {column} = this.store.fields[index];
    const text = this.current[index];
    if (column.type !== 'json') {
      return column.decode(text);
    }
    this.parsed ??= [];
    const known = this.parsed[index];
    return (known && known.text === text ? known : (this.parsed[index] = {text, value: column.decode(text)})).value;
  }

  set(index: number, value: unknown) {
    const {column, property} = this.store.fields[index];
    if (!this.editing) {
      throw new Error(`${this.store.name}.${property} can be set only inside update, prepareUpdate or prepareCreate`);
    }
    if (index === 0 && this.hasFixedId && value !== this.id) {
      throw new Error(`The id of a ${this.store.name} can be set only inside prepareCreate`);
    }
    this.editing[index] = column.encode(value);
  }

  /** Lets `fill` set properties. If it throws, none of them is set. */
  edit(fill: () => void) {
    const {current, editing} = this;
    this.current = this.editing = current.slice();
    try {
      fill();
    } catch (error) {
      this.current = current;
      throw error;
    } finally {
      this.hasFixedId = true;
      // If this fill function ran inside another, the outer one continues with the values that were set here.
      this.editing = editing && (this.current = this.current.slice());
    }
  }

  /** Takes the values that a fill function has set for a row with this id. */
  prepareCreate(values: Values) {
    if (this.destruction && !this.destruction.isHandedOver) {
      return;
    }
    const startsAnew = !this.creation && (!this.isStored || this.destruction);
    this.creation = {};
    this.show(
      startsAnew ? values : this.current.map((old, index) => (values[index] === undefined ? old : values[index])),
    );
  }

  prepareUpdate(fill: () => void) {
    const before = this.current;
    this.edit(fill);
    this.show(this.isStored || this.creation ? this.current : before);
  }

  prepareDestroy() {
    this.creation = undefined;
    this.destruction = {isHandedOver: false};
  }

  /** Called when the row joins a write. Its destruction no longer overrules a create that is prepared after this. */
  handOver(): Prepared {
    if (this.destruction) {
      this.destruction.isHandedOver = true;
    }
    return this.prepared;
  }

  /** Called when the write's turn has come. */
  beginWrite(): Prepared {
    this.seen = this.current;
    return this.prepared;
  }

  written(taken: Prepared, values: Values) {
    if (this.creation === taken.creation) {
      this.creation = undefined;
    }
    this.rebase(this.seen, values);
  }

  /** Gives up what was prepared at that moment, and keeps what has been prepared since. */
  revert({values, creation, destruction}: Prepared) {
    if (this.creation === creation) {
      this.creation = undefined;
    }
    if (this.destruction === destruction) {
      this.destruction = undefined;
    }
    if (this.isStored) {
      this.rebase(values, this.stored);
    }
  }

  cancel() {
    this.revert(this.prepared);
    this.seen = this.current;
  }

  /** The database holds these values. A prepared create becomes an update of the columns that it set. */
  found(values: Values) {
    this.hasFixedId = true;
    if (this.isStored) {
      this.rebase(this.stored, values);
    } else {
      this.rebase(this.creation ? [] : this.current, values);
    }
  }

  /** The database holds no such row any more. A prepared create stays; any other change has nothing left to change. */
  vanished() {
    if (this.isStored && !this.creation) {
      this.current = this.stored;
    }
    this.isStored = false;
    this.destruction = undefined;
  }

  private get prepared(): Prepared {
    return {values: this.current, creation: this.creation, destruction: this.destruction};
  }

  /** Puts new stored values underneath, and keeps on top of them the columns that were changed since `seen`. */
  private rebase(seen: Values, values: Values) {
    const {current} = this;
    this.isStored = true;
    this.stored = values;
    this.show(
      current === seen
        ? values
        : values.map((value, index) =>
            current[index] === undefined || current[index] === seen[index] ? value : current[index],
          ),
    );
  }

  private show(values: Values) {
    this.current = this.isStored && areEqual(values, this.stored) ? this.stored : values;
  }
}

export function areEqual(one: readonly unknown[], other: readonly unknown[]): boolean {
  return one === other || (one.length === other.length && one.every((value, index) => value === other[index]));
}
