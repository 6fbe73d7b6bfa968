import type {BaseDataOperator} from '@/database/operator/base';
import {collectModels} from '@/database/operator/models';
import type {Model} from '@/database/records/model';

export type Models = {models: Model[]};

/** Joins prepared changes into one list, and writes it unless the caller has a batch of its own. */
export async function resolveAndFlattenModels(
  operator: BaseDataOperator,
  changes: Parameters<typeof collectModels>[1],
  batchName: string,
  prepareRecordsOnly = false,
): Promise<Models> {
  const models = await collectModels(operator.database, changes);
  if (!prepareRecordsOnly) {
    await operator.batchRecords(models, batchName);
  }
  return {models};
}
