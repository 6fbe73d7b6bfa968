/** A copy that lacks the key. */
export function without<T>(record: Readonly<Record<string, T>>, key: string): Record<string, T> {
  const {[key]: _, ...others} = record;
  return others;
}
