// Notes what was read while the server could not be told. Else the next synchronisation would make it unread again.

import {remoteAction} from '@/actions/frame';
import {replaceInSystemList} from '@/actions/local/system';
import type {Client} from '@/client/rest';
import {isAnswerTooLong} from '@/client/rest/error';
import {QX_TABLES, SYSTEM_IDENTIFIERS} from '@/constants/database';
import {SECOND} from '@/constants/durations';
import {LOOKUPS_AT_ONCE} from '@/constants/network';
import {getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {getCurrentUserId, getLastFullSync, getUnreportedReads} from '@/database/queries/system';
import type {UnreportedRead} from '@/database/queries/system_value';
import {isReadingChannel} from '@/managers/reading';
import {orSynchronise} from '@/managers/websocket/resync';
import type {RawChannel, RawChannelMembership} from '@/types/channel';
import type {RawThread} from '@/types/thread';
import {isConnectionError, isPassingFailure, isRefusal} from '@/utils/errors';
import {shouldIgnorePost} from '@/utils/post';
import {fewAtOnce, withTimeLimit} from '@/utils/promises';
import {postsInOrder} from '@/utils/raw_posts';
import {isToCome, serverNow} from '@/utils/server_time';

const {POST} = QX_TABLES.SERVER;

/** A request on a broken line fails late, and the app may be closed before that. */
const LONGEST_SILENCE_MS = 2 * SECOND;

/** A channel or thread. `until` is the time of its newest post that was read, if any post had come by then. */
type Read = {id: string; until?: number};

/** Waits for the request that tells of what was read. If it fails or has no answer soon, that is noted. */
export async function noteUnlessReported(serverUrl: string, read: Read, request: Promise<unknown>): Promise<void> {
  const at = serverNow(serverUrl);
  await withTimeLimit(request, LONGEST_SILENCE_MS).catch((error) =>
    isRefusal(error) ? undefined : noteUnreportedRead(serverUrl, read, at),
  );
  await orSynchronise(serverUrl, () => request);
  await forgetUnreportedReads(serverUrl, [read.id]);
}

export function noteUnreportedRead(serverUrl: string, {id, until = 0}: Read, at = serverNow(serverUrl)) {
  return replaceInSystemList(serverUrl, SYSTEM_IDENTIFIERS.UNREPORTED_READS, [id], {id, until, at});
}

export function forgetUnreportedReads(serverUrl: string, ids: readonly string[]) {
  return replaceInSystemList(serverUrl, SYSTEM_IDENTIFIERS.UNREPORTED_READS, ids);
}

/** Whether the user has read the channel here after `time`, which the server does not know yet. */
export async function wasReadSince(serverUrl: string, channelId: string, time = 0): Promise<boolean> {
  const reads = await getUnreportedReads(getServerDatabaseAndOperator(serverUrl).database);
  return reads.some(({id, at}) => id === channelId && at > time);
}

/** Whether a synchronisation is needed to tell the server what was read. The open channel is reported without one. */
export async function hasUnreportedReads(serverUrl: string): Promise<boolean> {
  const {database} = getServerDatabaseAndOperator(serverUrl);
  const [reads, lastSync] = await Promise.all([getUnreportedReads(database), getLastFullSync(database)]);
  return reads.some(({id, at}) => at > lastSync && !isReadingChannel(serverUrl, id));
}

/**
 * Takes an answer of the server, and reports those of its channels that were read here. What has arrived in them since
 * stays unread. Gives the ids of those for which the answer is out of date now.
 */
export async function reportReadChannels(
  serverUrl: string,
  {channels, memberships}: {channels: readonly RawChannel[]; memberships: readonly RawChannelMembership[]},
): Promise<string[]> {
  const closed = channels.filter(({id}) => !isReadingChannel(serverUrl, id));
  const told = await reportEach(serverUrl, closed, async (channel, read, client) => {
    const member = memberships.find(({channel_id}) => channel_id === channel.id);
    return member && reportReadChannel(serverUrl, client, channel, member, read);
  });
  return [...told.keys()].filter((id) => told.get(id));
}

/** Gives the answer with the channels that were read here as read, unless more has come in them since. */
export async function keepReadChannels<Answer extends {channels: RawChannel[]; memberships: RawChannelMembership[]}>(
  serverUrl: string,
  answer: Answer,
): Promise<Answer> {
  const {database} = getServerDatabaseAndOperator(serverUrl);
  const [reads, isCRTEnabled] = await Promise.all([getUnreportedReads(database), getIsCRTEnabled(database)]);
  const read = answer.channels.filter((channel) =>
    reads.some(({id, until}) => id === channel.id && latestIn(channel, isCRTEnabled) <= until),
  );
  const memberships = answer.memberships.map((member) => {
    const channel = read.find(({id}) => id === member.channel_id);
    return channel ? {...member, ...countsOfReader(channel)} : member;
  });
  return {...answer, memberships};
}

/** When threads are collapsed, a reply makes no channel unread. */
function latestIn({last_post_at, last_root_post_at}: RawChannel, isCRTEnabled: boolean): number {
  return (isCRTEnabled && last_root_post_at) || last_post_at;
}

function countsOfReader({total_msg_count, total_msg_count_root}: RawChannel) {
  return {msg_count: total_msg_count, msg_count_root: total_msg_count_root, mention_count: 0, mention_count_root: 0};
}

async function reportReadChannel(
  serverUrl: string,
  client: Client,
  channel: RawChannel,
  member: RawChannelMembership,
  {until, at}: UnreportedRead,
): Promise<boolean> {
  const {database} = getServerDatabaseAndOperator(serverUrl);
  const [isCRTEnabled, myId] = await Promise.all([getIsCRTEnabled(database), getCurrentUserId(database)]);
  const hasNewer = latestIn(channel, isCRTEnabled) > until;
  // A channel that is marked as unread was last viewed just before a post. Muting it changes the time of update, too.
  const firstMarked = database.table(POST).where({channelId: channel.id, createAt: member.last_viewed_at + 1});
  const wasMarkedSince = !hasNewer && (member.last_update_at ?? 0) > at && (await firstMarked.fetchCount()) > 0;
  // The channel may have been read on another device, too.
  if (member.last_viewed_at >= until || wasMarkedSince) {
    return false;
  }
  const findFirstNewer = async () =>
    postsInOrder(await client.getPostsSince(channel.id, until, isCRTEnabled)).findLast(
      (post) =>
        post.create_at > until &&
        !isToCome(serverUrl, post.create_at) &&
        !post.delete_at &&
        post.user_id !== myId &&
        !shouldIgnorePost(post),
    );
  let firstNewer = hasNewer ? await findFirstNewer() : undefined;
  if (!firstNewer) {
    await client.viewMyChannel('', channel.id);
    // A message that came at this very moment counts as read now.
    firstNewer = await findFirstNewer();
  }
  if (firstNewer) {
    await client.markPostAsUnread(myId, firstNewer.id);
  }
  return true;
}

/** Reports those of the threads that were read here. Gives them as the server counts them now. */
export async function reportReadThreads(
  serverUrl: string,
  teamId: string,
  threads: readonly RawThread[],
): Promise<RawThread[]> {
  const told = await reportEach(serverUrl, threads, async (thread, {until}, client) => {
    if ((thread.last_viewed_at ?? 0) >= until) {
      return thread;
    }
    await client.markThreadAsRead('me', teamId, thread.id, until);
    return client.getThread('me', teamId, thread.id);
  });
  return threads.map((thread) => told.get(thread.id) ?? thread);
}

/**
 * Calls `tell` for each item that is noted as read, and gives its answers by id. What may succeed later stays noted.
 * Throws when the line breaks: the synchronisation is repeated then.
 */
async function reportEach<Item extends {id: string}, Answer>(
  serverUrl: string,
  items: readonly Item[],
  tell: (item: Item, read: UnreportedRead, client: Client) => Promise<Answer>,
): Promise<Map<string, Answer>> {
  const reads = await getUnreportedReads(getServerDatabaseAndOperator(serverUrl).database);
  const noted = reads.flatMap((read) => items.filter(({id}) => id === read.id).map((item) => ({item, read})));
  const answers = new Map<string, Answer>();
  const settledIds = await fewAtOnce(noted, LOOKUPS_AT_ONCE, async ({item, read}) => {
    const result = await remoteAction('reportEach', serverUrl, async ({client}) => {
      answers.set(item.id, await tell(item, read, client));
      return {};
    });
    if (!('error' in result) || isAnswerTooLong(result.error)) {
      return [item.id];
    }
    if (isConnectionError(result.error)) {
      throw result.error;
    }
    return isPassingFailure(result.error) ? [] : [item.id];
  });
  await forgetUnreportedReads(serverUrl, settledIds.flat());
  return answers;
}
