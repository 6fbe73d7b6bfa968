import {type ActionResult, localAction} from '@/actions/frame';
import {resetLastFullSync} from '@/actions/local/system';
import {QX_TABLES} from '@/constants/database';
import {name, sql} from '@/database/records/sql';
import {getOpenThreadIds} from '@/managers/reading';

const {SERVER} = QX_TABLES;

const EMPTIED_TABLES = [
  SERVER.POSTS_IN_CHANNEL,
  SERVER.POSTS_IN_THREAD,
  SERVER.THREAD,
  SERVER.THREADS_IN_TEAM,
  SERVER.THREAD_PARTICIPANT,
  SERVER.TEAM_THREADS_SYNC,
  SERVER.MY_CHANNEL,
  SERVER.CHANNEL_BOOKMARK,
];

/**
 * Drops all that depends on whether threads are collapsed. Unsent posts stay: no server could bring them back. So do
 * the roots of open threads, or those would seem to be deleted.
 */
export function truncateCrtRelatedTables(serverUrl: string): Promise<ActionResult> {
  return localAction('truncateCrtRelatedTables', serverUrl, async ({database, operator}) => {
    await database.run(
      sql`DELETE FROM ${name(SERVER.POST)}
        WHERE ${name('pendingPostId')} IS NOT ${name('id')} AND ${name('id')} NOT IN ${getOpenThreadIds()}`,
      ...EMPTIED_TABLES.map((table) => sql`DELETE FROM ${name(table)}`),
    );
    await resetLastFullSync(operator);
    return {};
  });
}
