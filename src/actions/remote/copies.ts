import {type ActionResult, remoteAction} from '@/actions/frame';
import {setSystemValue} from '@/actions/local/system';
import {DAY} from '@/constants/durations';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getSystemValue} from '@/database/queries/system_value';
import type {RawPost} from '@/types/post';
import {perServer} from '@/utils/per_server';
import {serverNow} from '@/utils/server_time';

const looks = perServer(() => ({isDone: false}));

/**
 * Looks once in each run of the app whether the server lists the post that it has just made. If it does not, it reads
 * from copies that learn of a change later.
 */
export async function lookForCopies(serverUrl: string, post: RawPost): Promise<ActionResult> {
  const look = looks.get(serverUrl);
  if (look.isDone) {
    return {};
  }
  look.isDone = true;
  return remoteAction('lookForCopies', serverUrl, async ({client}) => {
    // Asks as a synchronisation does. A single post may be answered from elsewhere, or be deleted by now.
    const {posts} = await client.getPostsSince(post.channel_id, post.create_at - 1);
    return post.id in posts ? {} : setSystemValue(serverUrl, 'COPIES_SEEN_AT', serverNow(serverUrl));
  });
}

/** Whether the server's answers are known to lack what has just happened. */
export async function readsFromCopies(serverUrl: string): Promise<boolean> {
  const {database} = getServerDatabaseAndOperator(serverUrl);
  return ((await getSystemValue(database, 'COPIES_SEEN_AT')) ?? 0) > serverNow(serverUrl) - 30 * DAY;
}
