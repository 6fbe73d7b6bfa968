import {isString} from './type_tests';

/** The value behind a JSON text. Anything else, also a text that is not JSON, comes back as it is. */
export function safeParseJSON(value: unknown): unknown {
  if (!isString(value)) {
    return value;
  }
  try {
    return JSON.parse(value);
  } catch {
    return value;
  }
}

/** The texts in a list, or in the JSON text of one. */
export function safeParseJSONStringArray(value: unknown): string[] {
  return safeArrayCast(safeParseJSON(value)).filter(isString);
}

export function safeArrayCast<T>(value: T[] | null | undefined): T[];
export function safeArrayCast(value: unknown): unknown[];
export function safeArrayCast(value: unknown): unknown[] {
  return Array.isArray(value) ? value : [];
}

/** Ask this before going through a value recursively, because some thousand levels exceed the stack. */
export function isDeeperThan(levels: number, value: unknown): boolean {
  const isNested = typeof value === 'object' && value !== null;
  return isNested && (levels === 0 || Object.values(value).some((inner) => isDeeperThan(levels - 1, inner)));
}
