import type {Row} from './row';
import {keyOf, type Sql} from './sql';

/** What is known of a table that stays in memory: all its rows, and the answers that SQLite has given about it. */
export class TableMemory {
  /** Holding the rows here keeps the garbage collector from taking them. */
  private readonly rows = new Set<Row>();
  private readonly answers = new Map<string, Promise<unknown>>();
  private reading: Promise<void> | undefined;

  constructor(private readonly readAll: () => Promise<void>) {}

  hold(row: Row) {
    this.rows.add(row);
  }

  /** Reads the table unless that is done. Afterwards every stored row is in use. Needs a turn, like `answer`. */
  fill(): Promise<void> {
    return (this.reading ??= this.readAll().catch((error: unknown) => {
      this.reading = undefined;
      throw error;
    }));
  }

  /** Only for a question that depends on this table alone. */
  answer<T>(question: Sql, ask: () => Promise<T>): Promise<T> {
    const key = keyOf(question);
    if (!this.answers.has(key)) {
      const answer = ask();
      this.answers.set(key, answer);
      answer.catch(() => this.answers.delete(key));
    }
    return this.answers.get(key) as Promise<T>;
  }

  /** For when records have been written: their rows are up to date, but the answers may not be. */
  forgetAnswers() {
    this.answers.clear();
  }

  /** For when a statement has run: it may have stored rows that are not held here. */
  forgetAll() {
    this.forgetAnswers();
    this.reading = undefined;
  }
}
