export class SqliteError extends Error {
  /** SQLite's primary result code. 11 and 26 mean that the file is damaged. */
  readonly code: number;

  constructor(code: number, message: string) {
    super(message);
    this.name = 'SqliteError';
    this.code = code;
  }
}

/** expo-sqlite tells the code only in its text: as digits in the browser, as the one character of that number on Android. */
export function fromExpoError(error: unknown): unknown {
  const found = error instanceof Error && /Error code (?:(\d+)|([^])): ([^]*)/.exec(error.message);
  if (!found) {
    return error;
  }
  const [, digits, character, message] = found;
  const code = digits ? Number(digits) : character.charCodeAt(0);
  return new SqliteError(code & 0xff, message);
}
