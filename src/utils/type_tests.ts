export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

export function isString(value: unknown): value is string {
  return typeof value === 'string';
}

export function isArrayOf<T>(value: unknown, test: (entry: unknown) => entry is T): value is T[] {
  return Array.isArray(value) && value.every(test);
}

export function isStringArray(value: unknown): value is string[] {
  return isArrayOf(value, isString);
}

export function isRecordOf<T>(value: unknown, test: (entry: unknown) => entry is T): value is Record<string, T> {
  return isRecord(value) && Object.values(value).every(test);
}

/** For `filter`: drops null and undefined, and tells the compiler so. */
export function isPresent<T>(value: T | null | undefined): value is T {
  return value !== null && value !== undefined;
}

export function ensureString(value: unknown): string {
  return isString(value) ? value : '';
}

export function ensureNumber(value: unknown): number {
  return typeof value === 'number' ? value : 0;
}

/** Reads own keys only, so that a key from outside like "constructor" finds nothing. */
export function secureGetFromRecord<T>(
  record: Readonly<Record<string, T>> | null | undefined,
  key: string,
): T | undefined {
  return record && Object.hasOwn(record, key) ? record[key] : undefined;
}
