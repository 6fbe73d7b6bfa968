import type {Row} from './row';
import {keyOf, type Sql} from './sql';

/** What is known of a table that stays in memory: all its rows, and the answers that SQLite has given about it. */
export class TableMemory {
  /** Keeps them in use. */
  private readonly rows = new Set<Row>();
  private readonly answers = new Map<string, Promise<unknown>>();
  private reading: Promise<void> | undefined;

  constructor(private readonly readAll: () => Promise<void>) {}

  hold(row: Row) {
    this.rows.add(row);
  }

  /** Afterwards a row that is not in use is not stored either. Needs a turn, like `answer`. */
  fill(): Promise<void> {
    return (this.reading ??= this.readAll().catch((error: unknown) => {
      this.reading = undefined;
      throw error;
    }));
  }

  /** For a question that depends on this table alone. */
  answer<T>(question: Sql, ask: () => Promise<T>): Promise<T> {
    const key = keyOf(question);
    if (!this.answers.has(key)) {
      const answer = ask();
      this.answers.set(key, answer);
      answer.catch(() => this.answers.delete(key));
    }
    return this.answers.get(key) as Promise<T>;
  }

  /** Records have been written. */
  forgetAnswers() {
    this.answers.clear();
  }

  /** A statement may have stored rows that have no record. */
  forgetAll() {
    this.forgetAnswers();
    this.reading = undefined;
  }
}
