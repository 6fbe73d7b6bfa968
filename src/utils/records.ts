/** A copy that lacks the key. */
export function without<T>(record: Readonly<Record<string, T>>, key: string): Record<string, T> {
  const {[key]: _, ...others} = record;
  return others;
}

/** A copy in which a key from outside, like "constructor", finds nothing that was not put there. */
export function ownOnly<T>(record: Readonly<Record<string, T>>): Record<string, T> {
  return Object.assign(Object.create(null), record);
}

type Settings = Record<string, string | undefined>;

/** Compares two flat records, such as licences, whatever the order of their keys. An absent one counts as empty. */
export function hasSameSettings(one: Settings = {}, other: Settings = {}): boolean {
  return Object.keys({...one, ...other}).every((key) => one[key] === other[key]);
}
