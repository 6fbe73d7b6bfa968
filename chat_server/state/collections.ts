import {found} from '../http/errors';

/** Records by their id. Requiring one that is missing answers the request with 404. */
export class Table<Row extends {id: string}> {
  private readonly rows = new Map<string, Row>();
  private readonly subject: string;

  constructor(subject: string) {
    this.subject = subject;
  }

  get(id: string): Row | undefined {
    return this.rows.get(id);
  }

  require(id: string): Row {
    return found(this.rows.get(id), this.subject);
  }

  /** The records of those ids that exist. */
  pick(ids: Iterable<string>): Row[] {
    return [...ids].flatMap((id) => this.rows.get(id) ?? []);
  }

  all(): Row[] {
    return [...this.rows.values()];
  }

  requireWhere(test: (row: Row) => boolean): Row {
    return found(this.all().find(test), this.subject);
  }

  /** A record whose id is known is changed in place, so that whoever holds it sees the change. */
  save(row: Row): Row {
    const stored = Object.assign(this.rows.get(row.id) ?? row, row);
    this.rows.set(row.id, stored);
    return stored;
  }

  delete(id: string): void {
    this.rows.delete(id);
  }
}

/** Values by two keys, such as memberships by channel and user. */
export class Pairs<Value> {
  private readonly groups = new Map<string, Map<string, Value>>();

  get(first: string, second: string): Value | undefined {
    return this.groups.get(first)?.get(second);
  }

  has(first: string, second: string): boolean {
    return this.get(first, second) !== undefined;
  }

  set(first: string, second: string, value: Value): Value {
    this.groups.set(first, (this.groups.get(first) ?? new Map<string, Value>()).set(second, value));
    return value;
  }

  delete(first: string, second: string): boolean {
    return this.groups.get(first)?.delete(second) ?? false;
  }

  keysOf(first: string): string[] {
    return [...(this.groups.get(first)?.keys() ?? [])];
  }

  valuesOf(first: string): Value[] {
    return [...(this.groups.get(first)?.values() ?? [])];
  }
}

/** Lists that stay in the order of creation, oldest first. */
export class Timelines<Item extends {create_at: number}> {
  private readonly lists = new Map<string, Item[]>();

  of(key: string): readonly Item[] {
    return this.lists.get(key) ?? [];
  }

  insert(key: string, item: Item): void {
    const list = this.lists.get(key) ?? [];
    list.splice(list.findLastIndex((other) => other.create_at <= item.create_at) + 1, 0, item);
    this.lists.set(key, list);
  }
}

export function isLive(record: {delete_at?: number}): boolean {
  return !record.delete_at;
}
