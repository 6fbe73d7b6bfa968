import type {Statement} from './index';

/** Runs all of the statements or none. `isOpen` tells whether a transaction is under way. */
export async function writeTogether(
  statements: readonly Statement[],
  run: (statement: Statement) => Promise<unknown>,
  isOpen: () => boolean | Promise<boolean>,
): Promise<void> {
  if (statements.length === 1) {
    await run(statements[0]);
    return;
  }
  await run({text: 'BEGIN', args: []});
  try {
    // One by one, since calls may overtake each other.
    for (const statement of statements) {
      await run(statement);
    }
    await run({text: 'COMMIT', args: []});
  } catch (error) {
    // After some failures, a full disk among them, SQLite has rolled back by itself.
    if (await isOpen()) {
      await run({text: 'ROLLBACK', args: []});
    }
    throw error;
  }
}
