export class SqliteError extends Error {
  /** SQLite's primary result code. 11 and 26 mean that the file is damaged. */
  readonly code: number;

  constructor(code: number, message: string) {
    super(message);
    this.name = 'SqliteError';
    this.code = code;
  }
}

/** expo-sqlite tells the code only in its text, as the one character of that number. */
export function fromExpoError(error: unknown): unknown {
  const found = error instanceof Error && /Error code ([^]): ([^]*)/.exec(error.message);
  if (!found) {
    return error;
  }
  const [, character, message] = found;
  return new SqliteError(character.charCodeAt(0) & 0xff, message);
}
