import type {Database} from '@/database/records/database';
import type {Editable, Model} from '@/database/records/model';
import type {Query, Table} from '@/database/records/query';
import type {Tables} from '@/database/records/tables';
import {logWarning} from '@/utils/log';

import {getUniqueRawsBy, isId, keepStorable} from './input';

export type TableName = keyof Tables;
export type ModelOf<N extends TableName> = Extract<Tables[N], Model>;

/** How the records of one kind become rows. */
export type RecordRules<N extends TableName, Raw> = {tableName: N} & RowRules<ModelOf<N>, Raw>;

type RowRules<M extends Model, Raw> = {
  /** Sets the columns. While it runs, the row still shows the stored value of each column that it has not set. */
  transformer: (row: Editable<M>, raw: Raw) => void;
  /** If not given, a row has the `id` of its record. */
  rowId?: (raw: Raw) => string | undefined;
  isDeleted?: (raw: Raw) => boolean;
  shouldCreate?: (raw: Raw) => boolean;
  shouldUpdate?: (record: M, raw: Raw) => boolean;
  /** An update that changes no column is left out of the result. */
  skipUnchanged?: boolean;
};

/** For the tables whose ids are generated: a record and its row have the same key. */
export type KeyedRecordRules<N extends TableName, Raw> = RecordRules<N, Raw> & {
  buildKey: (record: Raw | ModelOf<N>) => string;
};

/** A record with the stored row that it stands for, if there is one. */
type RecordPair<M, Raw> = {raw: Raw; record?: M; id?: string};

/**
 * Prepares the creates, then the updates, then the deletes that bring a table in line with the records. With
 * `completeFor` the records are the complete list of the rows that it selects: any other row among these is deleted.
 */
export async function prepareRecords<N extends TableName, Raw extends object>(
  database: Database,
  rules: RecordRules<N, Raw>,
  raws: readonly Raw[],
  completeFor?: Query<ModelOf<N>>,
): Promise<Array<ModelOf<N>>> {
  const table = tableOf(database, rules.tableName);
  const byId = indexByRowId(rules, raws);
  const [stored, covered = []] = await Promise.all([
    byId.size > 0 ? table.findAll([...byId.keys()]) : [],
    completeFor?.fetch(),
  ]);
  const storedById = new Map(stored.map((record) => [record.id, record]));
  const pairs = Array.from(byId, ([id, raw]) => ({id, raw, record: storedById.get(id)}));
  const unlisted = covered.filter((record) => !byId.has(record.id));
  return prepareChanges(table, rules, pairs, unlisted);
}

/**
 * Like `prepareRecords`, for a table whose ids are generated. `stored` holds at least the rows that the records may
 * stand for. Two calls at the same moment can each create a row for one key: the next call keeps the first and deletes
 * the rest.
 */
export function prepareKeyedRecords<N extends TableName, Raw extends object>(
  database: Database,
  rules: KeyedRecordRules<N, Raw>,
  raws: readonly Raw[],
  stored: ReadonlyArray<ModelOf<N>>,
  isComplete = false,
): Array<ModelOf<N>> {
  const {buildKey} = rules;
  const firstByKey = new Map([...stored].reverse().map((record) => [buildKey(record), record]));
  const keys = new Set(raws.map(buildKey));
  const pairs = getUniqueRawsBy(raws, buildKey).map((raw) => ({raw, record: firstByKey.get(buildKey(raw))}));
  const surplus = stored.filter((record) =>
    keys.has(buildKey(record)) ? firstByKey.get(buildKey(record)) !== record : isComplete,
  );
  return prepareChanges(tableOf(database, rules.tableName), rules, pairs, surplus);
}

export function prepareDeletes<M extends Model>(records: readonly M[]): M[] {
  return records.map((record) => record.prepareDestroyPermanently());
}

/** `database.table` for code that serves several tables. */
export function tableOf<N extends TableName>(database: Database, tableName: N): Table<ModelOf<N>>;
export function tableOf(database: Database, tableName: string): Table<Model> {
  return database.table(tableName);
}

function indexByRowId<N extends TableName, Raw extends object>(
  {tableName, rowId}: RecordRules<N, Raw>,
  raws: readonly Raw[],
): Map<string, Raw> {
  const idOf = rowId ?? ((raw: Raw) => ('id' in raw ? raw.id : undefined));
  const storable = keepStorable(raws, tableName, (raw) => isId(idOf(raw)));
  return new Map(storable.map((raw) => [String(idOf(raw)), raw]));
}

function prepareChanges<M extends Model, Raw>(
  table: Table<M>,
  {transformer, isDeleted, shouldCreate, shouldUpdate, skipUnchanged}: RowRules<M, Raw>,
  pairs: ReadonlyArray<RecordPair<M, Raw>>,
  surplus: readonly M[],
): M[] {
  const creates: M[] = [];
  const updates: M[] = [];
  const deletes = [...surplus];

  function create(raw: Raw, id?: string) {
    // An event and an answer can bring two versions at the same moment: the newer one stays, whichever comes first.
    const other = id ? table.beingCreated(id) : undefined;
    const isOutdated = other && shouldUpdate?.(other, raw) === false;
    return table.prepareCreate((row) => {
      if (id) {
        row.id = id;
      }
      if (!isOutdated) {
        transformer(row, raw);
      }
    });
  }

  function update(raw: Raw, record: M) {
    record.prepareUpdate((row) => transformer(row, raw));
    return !skipUnchanged || record.pending !== undefined;
  }

  for (const {raw, record, id} of pairs) {
    try {
      if (isDeleted?.(raw)) {
        if (record) {
          deletes.push(record);
        }
      } else if (!record) {
        if (shouldCreate?.(raw) ?? true) {
          creates.push(create(raw, id));
        }
      } else if ((shouldUpdate?.(record, raw) ?? true) && update(raw, record)) {
        updates.push(record);
      }
    } catch (error) {
      logWarning('A record cannot be stored:', table.name, error);
    }
  }
  return [...creates, ...updates, ...prepareDeletes(deletes)];
}

/** Serves as `isDeleted`. */
export function hasDeleteTime(raw: {delete_at?: number}): boolean {
  return typeof raw.delete_at === 'number' && raw.delete_at > 0;
}

/** Serves as `shouldUpdate` for rows that hold nothing besides what their id is made of. */
export function never(): boolean {
  return false;
}
