import {SqliteError} from '@/platform/sqlite';

const SQLITE_CORRUPT = 11;
const SQLITE_FULL = 13;
const SQLITE_NOT_A_DATABASE = 26;

/** A yes throws the database away, so only SQLite's own verdict counts and never the wording of an error. */
export function isDatabaseCorruptionError(error: unknown): boolean {
  return error instanceof SqliteError && (error.code === SQLITE_CORRUPT || error.code === SQLITE_NOT_A_DATABASE);
}

/** The device has no room left. Writing a file then fails in the words of the system. */
export function isStorageFull(error: unknown): boolean {
  return error instanceof SqliteError
    ? error.code === SQLITE_FULL
    : error instanceof Error && (error.name === 'QuotaExceededError' || /ENOSPC|no space left/i.test(error.message));
}
