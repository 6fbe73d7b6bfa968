import type {Driver} from '@/platform/sqlite';

import {append, type Change} from './changes';
import type {Prepared, Row, Values} from './row';
import {integer, joinSql, name, sql, type Sql} from './sql';
import type {Field, RowStore} from './store';

const CONSTRAINT_FAILED = 19;

type Step = Change & {taken: Prepared};

/** Stores what is prepared on the rows, as one transaction. Needs a write's turn. */
export async function writeRows(driver: Driver, rows: readonly Row[]): Promise<Change[]> {
  // A record that was made here may stand for a stored row that nobody has read.
  await loadUnknown(rows.filter((row) => row.isBeingDestroyed));
  try {
    return await attempt(driver, rows);
  } catch (error) {
    if (!(error instanceof Error && 'code' in error && error.code === CONSTRAINT_FAILED)) {
      throw error;
    }
    // Some of the rows to be created exist already. Reading them turns their creates into updates. Doing this only
    // after a failure costs the usual write nothing.
    await loadUnknown(rows);
    return attempt(driver, rows);
  }
}

async function loadUnknown(rows: readonly Row[]) {
  const ids = new Map<RowStore, string[]>();
  rows.filter((row) => !row.isStored).forEach((row) => append(ids, row.store, row.id));
  for (const [store, unknown] of ids) {
    await store.load(unknown);
  }
}

async function attempt(driver: Driver, rows: readonly Row[]): Promise<Change[]> {
  const steps = rows.map(stepOf);
  const changes = steps.filter(({before, after}) => before !== after);
  const byStore = new Map<RowStore, Change[]>();
  changes.forEach((change) => append(byStore, change.row.store, change));
  if (changes.length > 0) {
    await driver.write([...byStore].flatMap(([store, own]) => statementsFor(store, own)));
  }
  for (const {row, taken, after} of steps) {
    if (after) {
      row.written(taken, after);
    } else if (taken.destruction) {
      row.vanished();
    }
  }
  return changes;
}

function stepOf(row: Row): Step {
  const taken = row.beginWrite();
  const before = row.isStored ? row.stored : undefined;
  if (taken.destruction || !(before ?? taken.creation)) {
    return {row, taken, before, after: undefined};
  }
  return {row, taken, before, after: before ? taken.values : withUnsetValues(taken.values, row.store)};
}

function withUnsetValues(values: Values, {fields}: RowStore): Values {
  return values.includes(undefined) ? values.map((value, index) => value ?? fields[index].column.unset) : values;
}

/** Three statements at most, each with all its rows in one text. */
function statementsFor(store: RowStore, changes: readonly Change[]): Sql[] {
  const destroyed: string[] = [];
  const created: Values[] = [];
  const updated: Array<[before: Values, after: Values]> = [];
  for (const {row, before, after} of changes) {
    if (!after) {
      destroyed.push(row.id);
    } else if (before) {
      updated.push([before, after]);
    } else {
      created.push(after);
    }
  }
  return [
    ...(destroyed.length > 0
      ? [sql`DELETE FROM ${store.sqlName} WHERE ${store.field('id').path} IN ${destroyed}`]
      : []),
    ...(created.length > 0 ? [sql`${given(created)} ${insertInto(store)}`] : []),
    ...(updated.length > 0 ? [update(store, updated)] : []),
  ];
}

const inserts = new WeakMap<RowStore, Sql>();

function insertInto(store: RowStore): Sql {
  let insert = inserts.get(store);
  if (!insert) {
    const names = store.fields.map(({property}) => name(property));
    const values = store.fields.map(({index}) => givenValue(index));
    insert = sql`INSERT INTO ${store.sqlName} (${joinSql(names, ', ')}) SELECT ${joinSql(values, ', ')} FROM given`;
    inserts.set(store, insert);
  }
  return insert;
}

/** Sets only the columns that differ in any row: setting a column makes its indexes anew, changed or not. */
function update(store: RowStore, updated: ReadonlyArray<[before: Values, after: Values]>): Sql {
  const differs = ({index}: Field) => updated.some(([before, after]) => before[index] !== after[index]);
  const fields = store.fields.filter(differs);
  const rows = updated.map(([, after]) => [after[0], ...fields.map(({index}) => after[index])]);
  const settings = fields.map(({property}, place) => sql`${name(property)} = ${givenValue(place + 1)}`);
  return sql`${given(rows)} UPDATE ${store.sqlName} SET ${joinSql(settings, ', ')}
    FROM given WHERE ${store.field('id').path} = ${givenValue(0)}`;
}

/** Without `jsonb` in a materialised step, every column would parse its row again. */
function given(rows: readonly Values[]): Sql {
  return sql`WITH given AS MATERIALIZED (SELECT jsonb(value) AS row FROM json_each(${JSON.stringify(rows)}))`;
}

function givenValue(place: number): Sql {
  return sql`given.row ->> ${integer(place)}`;
}
