import type {ServerDataOperator} from '@/database/operator/server';
import type {Model} from '@/database/records/model';

/** `batchRecords` for an action whose caller must learn that nothing was stored. */
export async function writeOrThrow(operator: ServerDataOperator, models: readonly Model[], batch: string) {
  if (!(await operator.batchRecords(models, batch))) {
    throw new Error(`"${batch}" could not be stored`);
  }
}
