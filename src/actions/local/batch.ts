import type {BaseDataOperator} from '@/database/operator/base';
import {collectModels} from '@/database/operator/models';
import type {Model} from '@/database/records/model';

export type Models = {models: Model[]};

/** Writes prepared changes as one batch, or throws. For a caller with a batch of its own they are only joined. */
export async function storeChanges(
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
