import type {BaseDataOperator} from '@/database/operator/base';
import {collectModels} from '@/database/operator/models';
import {ServerDataOperator} from '@/database/operator/server';
import type {Model} from '@/database/records/model';

export type Models = {models: Model[]};

/** Joins prepared changes into one list, and writes it unless the caller has a batch of its own. */
export async function resolveAndFlattenModels(
  operator: BaseDataOperator,
  changes: Parameters<typeof collectModels>[1],
  batchName: string,
  {prepareRecordsOnly = false} = {},
): Promise<Models> {
  const models = await collectModels(operator.database, changes);
  if (!prepareRecordsOnly) {
    await operator.batchRecords(models, batchName);
  }
  return {models};
}

/** `batchRecords` for an action whose caller must learn that nothing was stored. */
export async function writeOrThrow(operator: ServerDataOperator, models: readonly Model[], batch: string) {
  if (!(await operator.batchRecords(models, batch))) {
    throw new Error(`"${batch}" could not be stored`);
  }
}
