import type {Statement, Value} from '@/platform/sqlite';

export type {Value};

type Bindable = Value | boolean;

const NO_ARGS: readonly Value[] = [];

/** A statement or a piece of one. Values never stand in its text, only beside it. */
class Sql implements Statement {
  constructor(
    readonly text: string,
    readonly args: readonly Value[],
  ) {}

  /** Keeps a look-alike object from passing for SQL. */
  protected get isSql() {
    return true;
  }
}

export type {Sql};

/** Binds values, and lists of any length (`id IN ${ids}`). Another `Sql` becomes part of the text. */
export function sql(pieces: TemplateStringsArray, ...inserts: Array<Bindable | readonly Bindable[] | Sql>): Sql {
  let text = pieces[0];
  let args = NO_ARGS;
  for (let index = 0; index < inserts.length; index++) {
    const insert = inserts[index];
    if (insert instanceof Sql) {
      text += insert.text;
      args = joinArgs(args, insert.args);
    } else if (typeof insert === 'object' && insert !== null) {
      text += '(SELECT value FROM json_each(?))';
      args = joinArgs(args, [JSON.stringify(insert)]);
    } else {
      text += '?';
      args = joinArgs(args, [toValue(insert)]);
    }
    text += pieces[index + 1];
  }
  return new Sql(text, args);
}

/** The name of a table or a column. A column may also be given by its property: "channelId". */
export function name(identifier: string): Sql {
  return new Sql(`"${storedName(identifier).replaceAll('"', '""')}"`, NO_ARGS);
}

export function joinSql(parts: readonly Sql[], separator: ', ' | ' AND ' | ' OR ' | ' UNION '): Sql {
  return parts.length === 1
    ? parts[0]
    : new Sql(
        parts.map((part) => part.text).join(separator),
        parts.flatMap((part) => part.args),
      );
}

/** A whole number in the text itself, for the places where SQLite takes no bound value. */
export function integer(value: number): Sql {
  return new Sql(BigInt(Math.trunc(value)).toString(), NO_ARGS);
}

/**
 * Joins without `push`, which would reserve room for many more values: scrolling through posts makes many statements.
 */
function joinArgs(some: readonly Value[], more: readonly Value[]): readonly Value[] {
  if (some.length === 0) {
    return more;
  }
  return more.length === 0 ? some : some.concat(more);
}

/** Equal for statements that ask the same. */
export function keyOf({text, args}: Sql): string {
  return text + JSON.stringify(args);
}

export function isSql(value: unknown): value is Sql {
  return value instanceof Sql;
}

export function toValue(value: Bindable | undefined): Value {
  return typeof value === 'boolean' ? Number(value) : (value ?? null);
}

/** Tables begin with a capital and keep their names; "channelId" is stored as "channel_id". */
export function storedName(identifier: string): string {
  return /^[a-z]/.test(identifier)
    ? identifier.replace(/[A-Z]/g, (capital) => `_${capital.toLowerCase()}`)
    : identifier;
}
