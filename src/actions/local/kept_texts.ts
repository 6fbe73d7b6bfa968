// What no server has yet, while its user is signed out because the server has ended the session. It stays in memory alone:
// nothing may lie on the device of somebody who does not come back.

import {localAction} from '@/actions/frame';
import {QX_TABLES, SYSTEM_IDENTIFIERS} from '@/constants/database';
import {getCurrentUserId} from '@/database/queries/system';
import {oneOf} from '@/database/records/conditions';
import type {Database} from '@/database/records/database';
import type {Model, ModelClass} from '@/database/records/model';
import {name, sql} from '@/database/records/sql';
import {perServer} from '@/utils/per_server';

import {saveTexts} from './draft_text';

type Unsent = {userId: string; rows: Array<{table: string; values: Record<string, unknown>}>};

const {DRAFT, FILE, POST, SYSTEM} = QX_TABLES.SERVER;
const {CLAIMED_SCHEDULED_POSTS, DRAFTS_IN_DOUBT, RUNNING_COMMANDS} = SYSTEM_IDENTIFIERS;

const kept = perServer((): Unsent => ({userId: '', rows: []}));

/** Call this before the session's data goes, and the answer once it has gone. */
export async function readUnsent(serverUrl: string): Promise<() => void> {
  const unsent = await localAction('readUnsent', serverUrl, async ({database}) => {
    await saveTexts(serverUrl);
    const posts = await database
      .table(POST)
      .where({}, sql`${name('pendingPostId')} = ${name('id')}`)
      .fetch();
    const others = await Promise.all([
      database.table(DRAFT).fetch(),
      database
        .table(FILE)
        .where({postId: oneOf(posts.map(({id}) => id))})
        .fetch(),
      database
        .table(SYSTEM)
        .where({id: oneOf([CLAIMED_SCHEDULED_POSTS, DRAFTS_IN_DOUBT, RUNNING_COMMANDS])})
        .fetch(),
    ]);
    return {userId: await getCurrentUserId(database), rows: [posts, ...others].flat().map(copyRow)};
  });
  return () => {
    Object.assign(kept.get(serverUrl), unsent);
  };
}

/** Gives it back, but to nobody else. */
export function prepareUnsent(database: Database, serverUrl: string, userId: string): Model[] {
  const {userId: writerId, rows} = kept.get(serverUrl);
  return userId === writerId
    ? rows.map(({table, values}) => database.table(table).prepareCreate((row) => Object.assign(row, values)))
    : [];
}

function copyRow(record: Model) {
  const {schema} = record.constructor as ModelClass;
  const values = ['id', ...Object.keys(schema.columns)].map((property) => [property, Reflect.get(record, property)]);
  return {table: schema.name, values: Object.fromEntries(values)};
}
