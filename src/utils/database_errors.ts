import {SqliteError} from '@/platform/sqlite';

const SQLITE_CORRUPT = 11;
const SQLITE_FULL = 13;
const SQLITE_NOT_A_DATABASE = 26;

/** Only SQLite's own error code counts, never the text of an error, since a corrupt database gets deleted. */
export function isDatabaseCorruptionError(error: unknown): boolean {
  return error instanceof SqliteError && (error.code === SQLITE_CORRUPT || error.code === SQLITE_NOT_A_DATABASE);
}

/** The device has no room left. The error of a download that fails for this reason tells so only by its cause. */
export function isStorageFull(error: unknown): boolean {
  return tellsOfNoRoom(error) || (error instanceof Error && tellsOfNoRoom(error.cause));
}

/** When writing a file fails, only the system's text tells this. */
function tellsOfNoRoom(error: unknown): boolean {
  return error instanceof SqliteError
    ? error.code === SQLITE_FULL
    : error instanceof Error && (error.name === 'QuotaExceededError' || /ENOSPC|no space left/i.test(error.message));
}
