// Where an action takes a team id, the empty string means the current team: conversations belong to every team.

import {createChangeable} from '@/actions/changeable';
import {type ActionResult, localAction, orThrow, remoteAction} from '@/actions/frame';
import {removeReadNotifications} from '@/actions/local/notification';
import {markTeamThreadsAsRead, markThreadAsViewed, processReceivedThreads, updateThread} from '@/actions/local/thread';
import {switchToThread} from '@/actions/local/thread_switch';
import {fetchThreadBindings} from '@/actions/slots';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {getIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {getLatestInThread, getPostById} from '@/database/queries/post';
import {getCurrentTeamId} from '@/database/queries/system';
import {getThreadById} from '@/database/queries/thread';
import type {Database} from '@/database/records/database';
import {openAnswer} from '@/managers/choice';
import {getCurrentThreadId} from '@/managers/reading';
import {showThreadFollowingSnackbar, tellingFailure} from '@/managers/snack_bar';
import {notifications} from '@/platform/notifications';
import {preciseNow} from '@/platform/time';
import {startDetached} from '@/utils/detached';
import {isPassingFailure} from '@/utils/errors';
import {inOrder} from '@/utils/in_order';

import {fetchPostThread} from './post';
import {forgetUnreportedReads, noteUnlessReported} from './unreported_reads';

/** A failed request is repeated, and would undo a newer one: the server takes whatever time comes last. */
const inTurn = inOrder();

/** The screen opens at once with what is stored, and fills as the posts arrive. */
export function fetchAndSwitchToThread(
  serverUrl: string,
  rootId: string,
  {isFromNotification, groupLabel}: {isFromNotification?: boolean; groupLabel?: RequestGroupLabel} = {},
): Promise<ActionResult> {
  const find = () =>
    localAction('fetchAndSwitchToThread', serverUrl, async ({database}) => {
      const fetching = fetchPostThread(serverUrl, rootId, {groupLabel});
      const stored = await getPostById(database, rootId);
      if (!stored) {
        orThrow(await fetching);
      }
      return {database, root: stored ?? (await getPostById(database, rootId))};
    });
  const opening = openAnswer(
    find,
    async ({database, root}) => {
      if ((await getIsCRTEnabled(database)) && (await getThreadById(database, rootId))?.isFollowing) {
        await markThreadAsViewed(serverUrl, rootId);
      }
      if (root) {
        startDetached(fetchThreadBindings(serverUrl, root.channelId, groupLabel), 'Fetching the bindings of a thread');
      }
      return switchToThread(serverUrl, rootId, {isFromNotification});
    },
    {isFromNotification},
  );
  return tellingFailure(opening);
}

export function fetchThread(serverUrl: string, teamId: string, threadId: string) {
  return remoteAction('fetchThread', serverUrl, async ({client, database}) => {
    const team = await orCurrentTeam(database, teamId);
    const data = await client.getThread('me', team, threadId);
    orThrow(await processReceivedThreads(serverUrl, [data], team, {prepareRecordsOnly: false}));
    return {data};
  });
}

export function updateTeamThreadsAsRead(serverUrl: string, teamId: string) {
  return remoteAction('updateTeamThreadsAsRead', serverUrl, async ({client}) => {
    const data = await client.updateTeamThreadsAsRead('me', teamId);
    await markTeamThreadsAsRead(serverUrl, teamId);
    await removeReadNotifications(serverUrl);
    return {data};
  });
}

export function markThreadAsRead(serverUrl: string, teamId: string, threadId: string, {updateLastViewed = true} = {}) {
  return remoteAction('markThreadAsRead', serverUrl, async ({client, database}) => {
    const latestStored = (await getLatestInThread(database, threadId))?.createAt ?? 0;
    const {lastReplyAt = 0, lastViewedAt = 0} = (await getThreadById(database, threadId)) ?? {};
    // In an open thread, replies that are not on the device have not been read, unless they were before.
    const until = Math.max(latestStored, getCurrentThreadId() === threadId ? lastViewedAt : lastReplyAt);
    const read = {unread_replies: 0, unread_mentions: 0, ...(updateLastViewed && {last_viewed_at: until})};
    await updateThread(serverUrl, threadId, read, {prepareRecordsOnly: false});
    const root = await getPostById(database, threadId);
    if (root) {
      const scope = (await getIsCRTEnabled(database)) ? {threadId} : {channelId: root.channelId};
      notifications.removeDelivered({serverUrl, ...scope});
    }
    const team = await orCurrentTeam(database, teamId);
    const request = inTurn([serverUrl, threadId], () => client.markThreadAsRead('me', team, threadId, until));
    await noteUnlessReported(serverUrl, {id: threadId, until}, request).catch(unlessPassing);
    return {};
  });
}

/** Makes the thread unread from this post on. */
export function markThreadAsUnread(serverUrl: string, teamId: string, threadId: string, postId: string) {
  return remoteAction('markThreadAsUnread', serverUrl, async ({client, database, operator}) => {
    const team = await orCurrentTeam(database, teamId);
    const askedAt = preciseNow();
    const data = await inTurn([serverUrl, threadId], () => client.markThreadAsUnread('me', team, threadId, postId));
    await forgetUnreportedReads(serverUrl, [threadId]);
    const post = await getPostById(database, postId);
    if (post) {
      // The post itself must count as unread, so the thread was last seen just before it.
      const viewedAt = post.createAt - 1;
      const {unread_replies = 1, unread_mentions = 0} = data;
      const counts = !operator.haveRepliesBeenCountedSince(threadId, askedAt) && {unread_replies, unread_mentions};
      const unread = {last_viewed_at: viewedAt, viewed_at: viewedAt, ...counts};
      await updateThread(serverUrl, threadId, unread, {prepareRecordsOnly: false});
    }
    return {data};
  });
}

export const followedThreads = createChangeable<boolean>();

export function updateThreadFollowing(
  serverUrl: string,
  teamId: string,
  threadId: string,
  isFollowing: boolean,
  {showSnackBar = false} = {},
): Promise<ActionResult> {
  return followedThreads.change(serverUrl, threadId, isFollowing, () =>
    remoteAction('updateThreadFollowing', serverUrl, async ({client, database}) => {
      const data = await client.updateThreadFollow('me', await orCurrentTeam(database, teamId), threadId, isFollowing);
      await updateThread(serverUrl, threadId, {is_following: isFollowing}, {prepareRecordsOnly: false});
      if (showSnackBar) {
        showThreadFollowingSnackbar(isFollowing, () =>
          updateThreadFollowing(serverUrl, teamId, threadId, !isFollowing),
        );
      }
      return {data};
    }),
  );
}

/** Ignores a passing failure, after which the next synchronisation tells the server what was read. */
function unlessPassing(error: unknown) {
  if (!isPassingFailure(error)) {
    throw error;
  }
}

async function orCurrentTeam(database: Database, teamId: string): Promise<string> {
  return teamId || getCurrentTeamId(database);
}
