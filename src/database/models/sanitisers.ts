import {safeParseJSON} from '@/utils/json';
import {isRecord, isString} from '@/utils/type_tests';

// These read JSON columns. They check only the outer shape, since the content had the right type when it was written.

export function recordOrNull<T extends object>(value: unknown): T | null {
  const parsed = safeParseJSON(value);
  return isRecord(parsed) ? (parsed as T) : null;
}

export function recordOrEmpty<T extends object>(value: unknown): Partial<T> {
  return recordOrNull<T>(value) ?? {};
}

/**
 * Reads a record of settings. All are texts, some of them "true" or "false", and the code that reads them expects
 * nothing else.
 */
export function textsOrNull<T extends object>(value: unknown): T | null {
  const settings = recordOrNull<Record<string, unknown>>(value);
  const texts = Object.entries(settings ?? {}).flatMap(([name, setting]) =>
    isString(setting) || typeof setting === 'boolean' ? [[name, String(setting)]] : [],
  );
  return settings && (Object.fromEntries(texts) as T);
}

export function listOf<T>(value: unknown): T[] {
  const parsed = safeParseJSON(value);
  return Array.isArray(parsed) ? parsed : [];
}
