/*
 * Opens a bare database for tests and fills it with rows, which are first prepared in memory and
 * then handed over in a single write; config entries take the same path.
 */
import type {Database} from '@/database/records/database';
import type {Editable, Model} from '@/database/records/model';
import {openDatabase} from '@/database/records/open';
import type {Table} from '@/database/records/query';
import {serverSchema} from '@/database/schema/server';
import {IN_MEMORY, openDriver} from '@/platform/sqlite';
import {generateId} from '@/utils/ids';

import './printed_records';

/** A server's tables, empty and in memory, without manager or operator. */
export async function emptyServerDatabase(): Promise<Database> {
  return openDatabase({name: 'test', driver: await openDriver(IN_MEMORY), generateId, ...serverSchema});
}

/** Stores rows with the given columns; the others stay unset. */
export async function storeRows<M extends Model>(table: Table<M>, ...rows: Partial<Editable<M>>[]): Promise<M[]> {
  // The database is reached through the first record, so a call without rows writes nothing and
  // returns an empty list.
  const records = rows.map((columns) => table.prepareCreate((row) => Object.assign(row, columns)));
  await records.at(0)?.database.write(records);
  return records;
}

/**
 * Each key becomes a row's id: {A: '1', B: '2'} is stored as {id: 'A', value: '1'} and {id: 'B',
 * value: '2'}.
 */
export function storeConfig(database: Database, config: Record<string, string>) {
  return storeRows(database.table('Config'), ...Object.entries(config).map(([id, value]) => ({id, value})));
}
