import type {BaseDataOperator, PrepareOption} from '@/database/operator/base';
import {collectModels} from '@/database/operator/models';
import type {Model} from '@/database/records/model';

export type Changes = Parameters<typeof collectModels>[1];

export type Models = {models: Model[]};

/** Writes prepared changes as one batch, or throws. */
export function storeChanges(operator: BaseDataOperator, changes: Changes, batchName: string): Promise<Models> {
  return storeOrPrepare(operator, changes, batchName, {prepareRecordsOnly: false});
}

/** Writes the changes as one batch, or with `prepareRecordsOnly` hands them to a caller with a batch of its own. */
export async function storeOrPrepare(
  operator: BaseDataOperator,
  changes: Changes,
  batchName: string,
  {prepareRecordsOnly}: PrepareOption,
): Promise<Models> {
  const models = await collectModels(operator.database, changes);
  if (!prepareRecordsOnly) {
    await operator.batchRecords(models, batchName);
  }
  return {models};
}
