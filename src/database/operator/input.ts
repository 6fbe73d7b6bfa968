import {logWarning} from '@/utils/log';
import {ensureString, isPresent, isRecord, isString} from '@/utils/type_tests';

/** One list under the name that the handler's caller gave it: `{roles}`. */
export type NamedList<Raw> = Record<string, readonly Raw[] | undefined>;

/** Returns the records that a handler was given, and warns if there are none. */
export function received<Raw extends object>(source: string, named: NamedList<Raw>): Raw[] {
  const [[name, list]] = Object.entries(named);
  if (!list?.length) {
    logWarning(`An empty or undefined "${name}" array has been passed to the ${source} method`);
  }
  return recordsIn(list, name);
}

/** The types promise a list of records, but a server may have sent anything in its place. */
export function recordsIn<Raw extends object>(list: readonly Raw[] | null | undefined, subject: string): Raw[] {
  if (!Array.isArray(list)) {
    return [];
  }
  return keepStorable<Raw>(list, subject, isRecord);
}

/** One broken record must not cost the others. What is left out is logged by its number, never by its content. */
export function keepStorable<Raw>(raws: readonly Raw[], subject: string, isStorable: (raw: Raw) => boolean): Raw[] {
  const kept = raws.filter(isStorable);
  if (kept.length < raws.length) {
    logWarning(`${raws.length - kept.length} of ${raws.length} records cannot be stored:`, subject);
  }
  return kept;
}

export function isId(value: unknown): value is string {
  return isString(value) && value !== '';
}

/** One record for each key, in the place of the first and with the content of the last. */
export function getUniqueRawsBy<Raw>(raws: readonly Raw[], keyOf: (raw: Raw) => unknown): Raw[] {
  return [...new Map(raws.map((raw) => [keyOf(raw), raw])).values()];
}

/** Sets those columns that have a value. The others keep what is stored, also when a create meets a stored row. */
export function setGiven<Row extends object>(row: Row, values: {[Column in keyof Row]?: Row[Column] | null}) {
  Object.assign(row, Object.fromEntries(Object.entries(values).filter(([, value]) => isPresent(value))));
}

/** Joins each accent to its letter, as names are typed: SQLite finds a name only by the same characters. */
export function composed(name: unknown): string {
  return ensureString(name).normalize('NFC');
}

/** For a text column that also has to hold lists and records. */
export function asText(value: unknown): string {
  if (isString(value)) {
    return value;
  }
  return isPresent(value) ? JSON.stringify(value) : '';
}
