import {SqliteError} from '@/platform/sqlite';

const SQLITE_CORRUPT = 11;
const SQLITE_NOT_A_DATABASE = 26;

/** A yes throws the database away, so only SQLite's own verdict counts and never the wording of an error. */
export function isDatabaseCorruptionError(error: unknown): boolean {
  return error instanceof SqliteError && (error.code === SQLITE_CORRUPT || error.code === SQLITE_NOT_A_DATABASE);
}
