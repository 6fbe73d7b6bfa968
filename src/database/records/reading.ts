import type {Driver, Statement} from '@/platform/sqlite';

import {sql, type Sql, type Value} from './sql';

type Group = {questions: Array<readonly Value[]>; answers: Promise<unknown[]>};

/** SQLite answers every question with one JSON text, which arrives much faster than rows do. */
export class Reader {
  private readonly waiting = new Map<string, Group>();

  constructor(private readonly driver: Driver) {}

  async ask<T>(question: Statement): Promise<T> {
    return JSON.parse(String(await this.driver.read(question)));
  }

  /**
   * Sends questions as one if they are asked at the same moment and differ only in their values. Not for SQL that
   * callers have written: its values may stand where SQLite allows no column.
   */
  askTogether<T>({text, args}: Statement): Promise<T> {
    const group = this.waiting.get(text) ?? this.openGroup(text);
    const place = group.questions.push(args) - 1;
    return group.answers.then((answers) => answers[place] as T);
  }

  private openGroup(text: string): Group {
    const questions: Group['questions'] = [];
    const answers = Promise.resolve().then(async () => {
      this.waiting.delete(text);
      return questions.length === 1
        ? [await this.ask({text, args: questions[0]})]
        : this.ask<unknown[]>({text: forEachAsked(text), args: [JSON.stringify(questions)]});
    });
    const group = {questions, answers};
    this.waiting.set(text, group);
    return group;
  }
}

/** Makes a question of a statement that selects one column: its answer is the list of the values. */
export function listOf(statement: Sql): Sql {
  return sql`WITH answer(value) AS (${statement}) SELECT json_group_array(value) FROM answer`;
}

function forEachAsked(text: string): string {
  let place = 0;
  const question = text.replaceAll('?', () => `(asked.value ->> ${place++})`);
  return `SELECT json_group_array(json((${question}))) FROM json_each(?) AS asked`;
}
