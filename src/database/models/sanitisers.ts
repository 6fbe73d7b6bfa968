import {safeParseJSON} from '@/utils/json';
import {isRecord} from '@/utils/type_tests';

// These read JSON columns. They check only the outer shape, since the content had the right type when it was written.

export function recordOrNull<T extends object>(value: unknown): T | null {
  const parsed = safeParseJSON(value);
  return isRecord(parsed) ? (parsed as T) : null;
}

export function recordOrEmpty<T extends object>(value: unknown): Partial<T> {
  return recordOrNull<T>(value) ?? {};
}

export function listOf<T>(value: unknown): T[] {
  const parsed = safeParseJSON(value);
  return Array.isArray(parsed) ? parsed : [];
}
