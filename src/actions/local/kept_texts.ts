// What no server has yet, while its database is replaced, or its user is signed out because the server has ended the
// session. It stays in memory alone: nothing may lie on the device of somebody who does not come back.

import {localAction} from '@/actions/frame';
import {QX_TABLES, SYSTEM_IDENTIFIERS} from '@/constants/database';
import {getCurrentUserId} from '@/database/queries/system';
import {oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import type {Model, ModelClass} from '@/database/records/model';
import {name, sql} from '@/database/records/sql';
import {perServer} from '@/utils/per_server';
import {settled} from '@/utils/promises';

import {saveTexts} from './draft_text';

type Row = {table: string; values: Record<string, unknown>};

const {DRAFT, FILE, POST, SYSTEM} = QX_TABLES.SERVER;
const {CLAIMED_SCHEDULED_POSTS, DRAFTS_IN_DOUBT, GIVEN_UP_POSTS, RUNNING_COMMANDS} = SYSTEM_IDENTIFIERS;

const kept = perServer((): {userId: string; rows: Row[]} => ({userId: '', rows: []}));

/** Call this before the session's data goes, and the answer once it has gone. */
export async function readUnsent(serverUrl: string): Promise<() => void> {
  const unsent = await copyUnsent(serverUrl);
  return () => {
    Object.assign(kept.get(serverUrl), unsent);
  };
}

/** For a session that goes on with another database. */
export async function keepingUnsent(serverUrl: string, replaceDatabase: () => Promise<unknown>): Promise<void> {
  const unsent = await copyUnsent(serverUrl);
  await replaceDatabase();
  if ('rows' in unsent) {
    await localAction('keepingUnsent', serverUrl, async ({database, operator}) => {
      await operator.batchRecords(prepareRows(database, unsent.rows), 'keepingUnsent');
      return {};
    });
  }
}

/** Gives it back, but to nobody else. */
export function prepareUnsent(database: Database, serverUrl: string, userId: string): Model[] {
  const {userId: writerId, rows} = kept.get(serverUrl);
  return userId === writerId ? prepareRows(database, rows) : [];
}

function prepareRows(database: Database, rows: Row[]): Model[] {
  return rows.map(({table, values}) => database.table(table).prepareCreate((row) => Object.assign(row, values)));
}

/** Leaves out what a damaged database cannot give, and everything if it cannot tell whose it is. */
function copyUnsent(serverUrl: string) {
  return localAction('copyUnsent', serverUrl, async ({database}) => {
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
    return {userId: await getCurrentUserId(database), rows: [posts, ...others].flat().map(copyRow)};
  });
}

function copyRow(record: Model): Row {
  const {schema} = record.constructor as ModelClass;
  const values = ['id', ...Object.keys(schema.columns)].map((property) => [property, Reflect.get(record, property)]);
  return {table: schema.name, values: Object.fromEntries(values)};
}
