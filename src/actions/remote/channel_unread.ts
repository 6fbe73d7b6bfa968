import {type ActionResult, orThrow, remoteAction} from '@/actions/frame';
import {markChannelAsUnread, markChannelAsViewed} from '@/actions/local/channel_unread';
import {noteCounted} from '@/actions/local/counted_posts';
import {hasEventSince, inTurnOf} from '@/actions/turns';
import {untilCopied} from '@/actions/until_copied';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {socketClients} from '@/client/websocket/registry';
import {findServerDatabase, getServerDatabaseAndOperator} from '@/database/manager/open_databases';
import {getMyChannel} from '@/database/queries/channel';
import {getIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {getLatestInChannel} from '@/database/queries/post';
import {getCurrentUserId} from '@/database/queries/system';
import {getChannelBeingRead, isReadingChannel} from '@/managers/reading';
import {isSeen} from '@/managers/security/cover';
import {orSynchronise} from '@/managers/websocket/resync';
import {preciseNow} from '@/platform/time';
import {isRefusal} from '@/utils/errors';
import {logDebug} from '@/utils/log';
import {newestRun} from '@/utils/newest_run';
import {delay, pauseAfter} from '@/utils/promises';
import {latestPresent} from '@/utils/server_time';

import {fetchMyChannel} from './channel';
import {withStoredPost} from './post_change';
import {forgetUnreportedReads, noteUnlessReported, noteUnreportedRead, wasReadSince} from './unreported_reads';

type ReadOptions = {
  updateLocal?: boolean;
  /** The channel's messages have just been fetched, so the user sees all of them. */
  isUpToDate?: boolean;
  groupLabel?: RequestGroupLabel;
};

const reports = newestRun();

/**
 * Tells the server that the user is reading the channel. Repeats a failed request for as long as they stay there. Does
 * nothing while they do not see it, as behind a gate or another tab of the browser: it is read once they come back.
 */
export async function markChannelAsRead(
  serverUrl: string,
  channelId: string,
  {updateLocal, ...options}: ReadOptions = {},
): Promise<ActionResult> {
  if (!isSeen()) {
    return {};
  }
  const isNewest = reports.begin();
  const isStillReading = () => isNewest() && isReadingChannel(serverUrl, channelId);
  const database = findServerDatabase(serverUrl);
  const findMember = async () => database && getMyChannel(database, channelId);
  const {lastViewedAt, messageCount} = (await findMember()) ?? {};
  let result = await reportReading(serverUrl, channelId, options);
  // The user may have left meanwhile. A message that has come since, or that they have marked as unread, stays unread.
  const member = await findMember();
  const isUnchanged = member?.lastViewedAt === lastViewedAt && member?.messageCount === messageCount;
  if (updateLocal && isUnchanged && !('error' in result && isRefusal(result.error))) {
    await markChannelAsViewed(serverUrl, channelId, {keepsLine: true, prepareRecordsOnly: false});
  }
  for (let failures = 0; 'error' in result && !isRefusal(result.error) && isStillReading(); failures++) {
    await delay(pauseAfter(failures));
    if (isStillReading()) {
      result = await reportReading(serverUrl, channelId, options);
    }
  }
  return result;
}

function reportReading(serverUrl: string, channelId: string, {isUpToDate, groupLabel}: ReadOptions) {
  return remoteAction('markChannelAsRead', serverUrl, async ({client, database}): Promise<ActionResult> => {
    const until = (await getLatestInChannel(database, channelId, latestPresent(serverUrl)))?.createAt;
    const socket = socketClients.get(serverUrl);
    if (socket && !socket.isConnected() && !isUpToDate) {
      // There may be messages that the user has not seen. The next synchronisation brings them and tells what was read.
      await noteUnreportedRead(serverUrl, {id: channelId, until});
      return {};
    }
    // Whoever has left the channel by now has read it too, but wants its notifications again.
    const openId = getChannelBeingRead(serverUrl);
    const request = client.viewMyChannel(openId, openId === channelId ? undefined : channelId, groupLabel);
    await noteUnlessReported(serverUrl, {id: channelId, until}, request);
    return {};
  });
}

/** Tells the server that the user is looking at no channel, so that it sends notifications for all again. */
export function unsetActiveChannelOnServer(serverUrl: string): Promise<ActionResult> {
  return remoteAction(
    'unsetActiveChannelOnServer',
    serverUrl,
    async ({client}) => {
      await client.viewMyChannel('');
      return {};
    },
    {logoutCheck: 'off'},
  );
}

/** Makes the channel unread from this post on. */
export function markPostAsUnread(serverUrl: string, postId: string) {
  return withStoredPost('markPostAsUnread', serverUrl, postId, async ({channelId, createAt}, {client, database}) => {
    if (isReadingChannel(serverUrl, channelId)) {
      // A failed report would be repeated after this, and make the channel read again.
      reports.cancel();
    }
    const markedAt = preciseNow();
    await client.markPostAsUnread(await getCurrentUserId(database), postId);
    // The post is marked even if this fails.
    await orSynchronise(serverUrl, () =>
      inTurnOf(serverUrl, [channelId], () => fetchUnread(serverUrl, channelId, createAt, markedAt)),
    ).catch((error) => logDebug('The unread counts come later', error));
  });
}

/**
 * Fetches the unread counts of a channel that became unread on any device, from the time `from` on. They are not stored
 * if it was read since. An answer that does not know of the mark is asked for again, but only until the channel's next
 * event: that may tell of a newer mark, or of a message, which must not wait. Tells whether the last answer knew of it.
 */
export async function fetchUnread(
  serverUrl: string,
  channelId: string,
  from: number,
  markedAt: number,
): Promise<boolean> {
  const {database} = getServerDatabaseAndOperator(serverUrl);
  // If an event has called this, it was noted right after `markedAt`, its arrival, and does not count as the next one.
  const {channels, memberships} = await untilCopied(
    async () => orThrow(await fetchMyChannel(serverUrl, channelId, {fetchOnly: true})),
    (answer) => answer.memberships[0].last_viewed_at !== from - 1 && !hasEventSince(serverUrl, channelId, markedAt + 1),
  );
  const [channel, member] = [channels[0], memberships[0]];
  const isKnown = member.last_viewed_at === from - 1;
  if (member.last_viewed_at >= from || (await wasReadSince(serverUrl, channelId, member.last_update_at))) {
    return isKnown;
  }
  await forgetUnreportedReads(serverUrl, [channelId]);
  const [total = 0, read = 0, mentionsCount = 0] = (await getIsCRTEnabled(database))
    ? [channel.total_msg_count_root, member.msg_count_root, member.mention_count_root]
    : [channel.total_msg_count, member.msg_count, member.mention_count];
  noteCounted(serverUrl, channels);
  await markChannelAsUnread(serverUrl, channelId, {messageCount: total - read, mentionsCount, from});
  return isKnown;
}
