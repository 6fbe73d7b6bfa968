import type {Value} from './sql';

type Codec<T> = {
  type: 'string' | 'number' | 'boolean' | 'json';
  /** What a column that is not optional stores for "nothing". */
  nothing: '' | 0;
  /** Gives `undefined` for anything that is not a value of this type. */
  encode(value: unknown): Value | undefined;
  decode(stored: Value): T;
};

export class Column<T = unknown> {
  readonly type: Codec<T>['type'];
  /** What is stored where nobody set a value. */
  readonly unset: Value;

  constructor(
    private readonly codec: Codec<T>,
    readonly isOptional = false,
    readonly isIndexed = false,
  ) {
    this.type = codec.type;
    this.unset = isOptional ? null : codec.nothing;
  }

  /** The column may hold null. */
  get optional(): Column<T | null> {
    const {codec} = this;
    return new Column<T | null>(
      {
        ...codec,
        encode: (value) => (value === null || value === undefined ? null : codec.encode(value)),
        decode: (stored) => (stored === null ? null : codec.decode(stored)),
      },
      true,
      this.isIndexed,
    );
  }

  get indexed(): Column<T> {
    return new Column(this.codec, this.isOptional, true);
  }

  /** Narrows a text column to the texts that its writers use: `string.of<ChannelType>()`. */
  of<Narrow extends T>(): Column<Narrow> {
    return this as Column as Column<Narrow>;
  }

  encode(value: unknown): Value {
    return this.codec.encode(value) ?? this.unset;
  }

  decode(stored: Value | undefined): T {
    return this.codec.decode(stored ?? this.unset);
  }
}

export const string = new Column<string>({
  type: 'string',
  nothing: '',
  encode: (value) => (typeof value === 'string' ? value : undefined),
  decode: String,
});

export const number = new Column<number>({
  type: 'number',
  nothing: 0,
  encode: (value) => (typeof value === 'number' && Number.isFinite(value) ? value : undefined),
  decode: Number,
});

export const boolean = new Column<boolean>({
  type: 'boolean',
  nothing: 0,
  encode: (value) => (value === null || value === undefined ? undefined : Number(Boolean(value))),
  decode: Boolean,
});

/**
 * A value stored as compact JSON text. The sanitiser sees it on its way in and out:
 * `undefined` where nothing was stored, and the text itself where that is not JSON.
 */
export function json<T>(sanitise: (value: unknown) => T): Column<T> {
  return new Column({
    type: 'json',
    nothing: '',
    encode: (value) => JSON.stringify(sanitise(value)),
    decode: (stored) => freeze(sanitise(parse(String(stored)))),
  });
}

export type Columns = Record<string, Column>;

export type TableSchema<C extends Columns = Columns> = {
  name: string;
  columns: C;
  /** The properties of each index, those of single indexed columns included. */
  indexes: string[][];
};

/** Every table has the text column `id` besides those given. */
export function tableSchema<C extends Columns>(
  name: string,
  columns: C,
  indexes: Array<Array<keyof C & string>> = [],
): TableSchema<C> {
  const indexed = Object.keys(columns).filter((property) => columns[property].isIndexed);
  return {name, columns, indexes: [...indexed.map((property) => [property]), ...indexes]};
}

function parse(text: string): unknown {
  if (text === '') {
    return undefined;
  }
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}

/** A parsed value is shared by all who read the row, and a change in place would never be stored. */
function freeze<T>(value: T): T {
  // A loop cannot exhaust the stack as recursion could: the author of a post chooses how deeply its props are nested.
  const parts: unknown[] = [value];
  for (const part of parts) {
    if (typeof part === 'object' && part !== null) {
      Object.values(Object.freeze(part)).forEach((inner) => parts.push(inner));
    }
  }
  return value;
}
