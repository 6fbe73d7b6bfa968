import type {Database} from '@/database/records/database';
import type {Tables} from '@/database/records/tables';

/** The row with the id. Nothing when there is none, and also when the read fails. */
export function findOrNothing<Name extends keyof Tables>(
  database: Database,
  table: Name,
  id: string,
): Promise<Tables[Name] | undefined> {
  return database
    .table(table)
    .find(id)
    .catch(() => undefined);
}
