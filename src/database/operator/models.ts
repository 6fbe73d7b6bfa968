import type {Database} from '@/database/records/database';
import type {Model} from '@/database/records/model';
import {unique} from '@/utils/lists';

type Prepared = Model | readonly Model[] | undefined;

/**
 * Waits for prepared changes and gives them as one list. When one entry fails, the others are cancelled and the
 * failure is thrown: a sync that lacks a part must not count as done.
 */
export async function collectModels(
  database: Database,
  entries: ReadonlyArray<Prepared | Promise<Prepared>>,
): Promise<Model[]> {
  const outcomes = await Promise.allSettled(entries.map((entry) => Promise.resolve(entry)));
  const models = outcomes.flatMap((outcome) => (outcome.status === 'fulfilled' ? (outcome.value ?? []) : []));
  const failure = outcomes.find((outcome) => outcome.status === 'rejected');
  if (failure) {
    await database.cancel(models);
    throw failure.reason;
  }
  return models;
}

/** Each row once. A row has only one object, which carries all that was prepared on it. */
export function removeDuplicatesModels<M extends Model>(models: readonly M[]): M[] {
  return unique(models);
}
