import {safeParseJSON} from '@/utils/json';
import {isRecord} from '@/utils/type_tests';

// For JSON columns. They vouch for the outer shape; what lies inside was typed when it was written.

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
