/** A copy that lacks the key. */
export function without<T>(record: Readonly<Record<string, T>>, key: string): Record<string, T> {
  const {[key]: _, ...others} = record;
  return others;
}

type Settings = Record<string, string | undefined>;

/** Compares two flat records, such as licences, whatever the order of their keys. An absent one counts as empty. */
export function hasSameSettings(one: Settings = {}, other: Settings = {}): boolean {
  return Object.keys({...one, ...other}).every((key) => one[key] === other[key]);
}
