// Keeps what no server has yet while a database is replaced, or after the server has ended the user's session. All of
// it stays in memory alone: nothing may lie on the device of somebody who does not come back.

import {localAction} from '@/actions/frame';
import {QX_TABLES, SYSTEM_IDENTIFIERS} from '@/constants/database';
import type {PrepareRows} from '@/database/manager/open_databases';
import {getCurrentUserId} from '@/database/queries/system';
import {oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import type {Model, ModelClass} from '@/database/records/model';
import {name, sql} from '@/database/records/sql';
import {perServer} from '@/utils/per_server';
import {settled} from '@/utils/promises';

import {saveTexts, saveTextsAnew} from './draft_text';

type Row = {table: string; values: Record<string, unknown>};

const {DRAFT, FILE, POST, SYSTEM} = QX_TABLES.SERVER;
const {CLAIMED_SCHEDULED_POSTS, CURRENT_USER_ID, DRAFTS_IN_DOUBT, GIVEN_UP_POSTS, RUNNING_COMMANDS} =
  SYSTEM_IDENTIFIERS;

const kept = perServer((): {userId: string; rows: Row[]} => ({userId: '', rows: []}));

/**
 * Reads what the user has not sent yet, before the session's data is deleted. Gives a function that keeps it, to be
 * called afterwards.
 */
export async function readUnsent(serverUrl: string): Promise<() => void> {
  const unsent = await localAction('readUnsent', serverUrl, async ({database}) => ({
    userId: await getCurrentUserId(database),
    rows: await copyUnsent(serverUrl, database),
  }));
  return () => {
    Object.assign(kept.get(serverUrl), unsent);
  };
}

/**
 * Replaces the database of a session that goes on. `replaceDatabase` gets the rows with which the new one must begin.
 */
export async function keepingUnsent<T>(
  serverUrl: string,
  replaceDatabase: (prepareFirstRows: PrepareRows) => Promise<T>,
): Promise<T> {
  const read = await localAction('keepingUnsent', serverUrl, async ({database}) => {
    // The new database must know whose texts these are, or the next user could find them.
    const userId = await database.table(SYSTEM).find(CURRENT_USER_ID);
    return {rows: [copyRow(userId), ...(await copyUnsent(serverUrl, database))]};
  });
  const result = await replaceDatabase((database) => ('rows' in read ? prepareRows(database, read.rows) : []));
  await saveTextsAnew(serverUrl);
  return result;
}

/** Gives the kept rows back to the user who wrote them, and to nobody else. */
export function prepareUnsent(database: Database, serverUrl: string, userId: string): Model[] {
  const {userId: writerId, rows} = kept.get(serverUrl);
  return userId === writerId ? prepareRows(database, rows) : [];
}

/** Copies the rows that no server has yet, except for what a damaged database cannot give. */
async function copyUnsent(serverUrl: string, database: Database): Promise<Row[]> {
  await saveTexts(serverUrl);
  const isUnsent = sql`${name('pendingPostId')} = ${name('id')}`;
  const [posts = []] = await settled([database.table(POST).where({}, isUnsent).fetch()]);
  const others = await settled<Model[]>([
    database.table(DRAFT).fetch(),
    database
      .table(FILE)
      .where({postId: oneOf(posts.map(({id}) => id))})
      .fetch(),
    database
      .table(SYSTEM)
      .where({id: oneOf([CLAIMED_SCHEDULED_POSTS, DRAFTS_IN_DOUBT, GIVEN_UP_POSTS, RUNNING_COMMANDS])})
      .fetch(),
  ]);
  return [posts, ...others].flat().map(copyRow);
}

function prepareRows(database: Database, rows: readonly Row[]): Model[] {
  return rows.map(({table, values}) => database.table(table).prepareCreate((row) => Object.assign(row, values)));
}

function copyRow(record: Model): Row {
  const {schema} = record.constructor as ModelClass;
  const values = ['id', ...Object.keys(schema.columns)].map((property) => [property, Reflect.get(record, property)]);
  return {table: schema.name, values: Object.fromEntries(values)};
}
