import {type ActionResult, remoteAction} from '@/actions/frame';
import {setSystemValue} from '@/actions/local/system';
import {parseField} from '@/actions/websocket/parse_field';
import {DAY, SECOND} from '@/constants/durations';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getSystemValue} from '@/database/queries/system_value';
import type {RawPost} from '@/types/post';
import type {WebSocketMessage} from '@/types/websocket';
import {perServer} from '@/utils/per_server';
import {serverNow} from '@/utils/server_time';

const looks = perServer(() => ({isDone: false}));

/**
 * Looks once in each run of the app whether the server lists a new post as soon as its event comes. If it does not, it
 * reads from copies that learn of a change later.
 */
export async function lookForCopies(serverUrl: string, event: WebSocketMessage): Promise<ActionResult> {
  const look = looks.get(serverUrl);
  const post = look.isDone ? undefined : parseField<RawPost>(event, 'post');
  // An event can come late, as after a gap. Copies that lag have its post by then, too.
  if (!post || post.create_at < serverNow(serverUrl) - SECOND) {
    return {};
  }
  look.isDone = true;
  const result = await remoteAction('lookForCopies', serverUrl, async ({client, database}) => {
    // Asks as a synchronisation does. A single post may be answered from elsewhere, or be deleted by now.
    const {posts} = await client.getPostsSince(post.channel_id, post.create_at - 1);
    const seenBefore = (await getSystemValue(database, 'COPIES_SEEN_AT')) ?? 0;
    return setSystemValue(serverUrl, 'COPIES_SEEN_AT', post.id in posts ? seenBefore : serverNow(serverUrl));
  });
  // After a failure, the next message tells.
  look.isDone = !('error' in result);
  return result;
}

/**
 * Whether the server's answers are known to lack what has just happened. `ifUnknown` is the result until a look has shown
 * whether they do.
 */
export async function readsFromCopies(serverUrl: string, {ifUnknown = false} = {}): Promise<boolean> {
  const {database} = getServerDatabaseAndOperator(serverUrl);
  const seenAt = (await getSystemValue(database, 'COPIES_SEEN_AT')) ?? (ifUnknown ? Infinity : 0);
  return seenAt > serverNow(serverUrl) - 30 * DAY;
}
