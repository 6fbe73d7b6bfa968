import {PER_PAGE_DEFAULT} from '@/constants/headers';
import {isDeeperThan} from '@/utils/json';

import {invalid} from './errors';
import {parseJson} from './request';

const MAX_PAGE_SIZE = 200;

/** Whatever is stored is sent out again, and `JSON.stringify` throws at some thousand levels. */
const MAX_DEPTH = 200;

/** A value that a client sent. Asking it for a kind that it does not have refuses the request. */
export class Input {
  private readonly value: unknown;
  private readonly name: string;

  constructor(value: unknown, name = 'body') {
    this.value = value ?? undefined;
    this.name = name;
  }

  static parse(json: string): Input {
    const value = json ? parseJson(json) : null;
    if (value === undefined || isDeeperThan(MAX_DEPTH, value)) {
      throw invalid('body');
    }
    return new Input(value);
  }

  get isGiven(): boolean {
    return this.value !== undefined;
  }

  field(name: string): Input {
    return new Input(this.record()[name], name);
  }

  text(fallback?: string): string {
    const value = this.value ?? fallback;
    return typeof value === 'string' ? value : this.refuse();
  }

  number(fallback?: number): number {
    const value = this.value ?? fallback;
    return typeof value === 'number' ? value : this.refuse();
  }

  flag(): boolean {
    const value = this.value ?? false;
    return typeof value === 'boolean' ? value : this.refuse();
  }

  oneOf<const Choice extends string>(choices: readonly Choice[], fallback?: Choice): Choice {
    const value = this.value ?? fallback;
    return choices.find((choice) => choice === value) ?? this.refuse();
  }

  bytes(): Uint8Array {
    return this.value instanceof Uint8Array ? this.value : this.refuse();
  }

  list(): Input[] {
    const value = this.value ?? [];
    return Array.isArray(value) ? value.map((item) => new Input(item, this.name)) : this.refuse();
  }

  texts(): string[] {
    return this.list().map((item) => item.text());
  }

  record(): Record<string, unknown> {
    const value = this.value ?? {};
    return typeof value === 'object' && !Array.isArray(value) ? {...value} : this.refuse();
  }

  /** Of the named fields, those that are given, as a patch wants them. Without names: all fields. */
  textFields<Name extends string>(...names: Name[]): Partial<Record<Name, string>>;
  textFields(...names: string[]): Record<string, string> {
    const given = (names.length ? names : Object.keys(this.record())).filter((name) => this.field(name).isGiven);
    return Object.fromEntries(given.map((name) => [name, this.field(name).text()]));
  }

  private refuse(): never {
    throw invalid(this.name);
  }
}

export class Query {
  readonly parameters: URLSearchParams;

  constructor(search: string) {
    this.parameters = new URLSearchParams(search);
  }

  text(name: string): string {
    return this.parameters.get(name) ?? '';
  }

  flag(name: string): boolean {
    return ['true', '1'].includes(this.text(name));
  }

  number(name: string, fallback = 0): number {
    const value = Number(this.text(name) || fallback);
    if (!Number.isInteger(value) || value < 0) {
      throw invalid(name);
    }
    return value;
  }

  /** The part of the items that `page` and `per_page` ask for. */
  page<T>(items: T[]): T[] {
    return pageOf(items, this.number('page'), this.number('per_page'));
  }
}

export function pageOf<T>(items: T[], page: number, perPage: number): T[] {
  const size = Math.min(perPage || PER_PAGE_DEFAULT, MAX_PAGE_SIZE);
  return items.slice(page * size, (page + 1) * size);
}
