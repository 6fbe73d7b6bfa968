import {type ActionResult, localAction} from '@/actions/frame';
import {markChannelAsViewed} from '@/actions/local/channel_unread';
import {fetchChannelBookmarks} from '@/actions/remote/bookmark';
import {fetchChannelStats} from '@/actions/remote/channel';
import {markChannelAsRead} from '@/actions/remote/channel_unread';
import {fetchChannelClassificationValue} from '@/actions/remote/classification';
import {fetchPostsForChannel, fetchPostThread} from '@/actions/remote/post';
import type {RequestGroupLabel} from '@/client/rest/request_options';
import {PER_PAGE_DEFAULT} from '@/constants/headers';
import {Screens} from '@/constants/screens';
import {queryPostReplies} from '@/database/queries/post';
import {isActiveServer} from '@/database/queries/servers';
import {getCurrentChannelId} from '@/database/queries/system';
import type {Database} from '@/database/records/database';
import {NavigationStore} from '@/managers/navigation/store';
import {getOpenThreadIds, isReadingChannel} from '@/managers/reading';
import {device} from '@/platform/device';
import {startDetached} from '@/utils/detached';
import {EphemeralStore} from '@/utils/ephemeral_store';
import {isRefusal} from '@/utils/errors';

/** Brings the open threads and the channel up to date. Resolves to the failure if another try may help. */
export async function catchUpOpenPosts(serverUrl: string, groupLabel?: RequestGroupLabel): Promise<unknown> {
  const result = await localAction('catchUpOpenPosts', serverUrl, async ({database}) => {
    if (!(await isActiveServer(serverUrl))) {
      return {};
    }
    EphemeralStore.setNotificationTapped(false);
    const threads = await fetchOpenThreads(serverUrl, database, groupLabel);
    const channel = await fetchOpenChannel(serverUrl, database, groupLabel);
    return [...threads, channel].find((fetched) => 'error' in fetched && !isRefusal(fetched.error)) ?? {};
  });
  return 'error' in result ? result.error : undefined;
}

/**
 * Fetches the newest replies of each open thread, or all where more than these are stored: the list may be scrolled back,
 * and would begin anew with a page that does not reach so far.
 */
function fetchOpenThreads(
  serverUrl: string,
  database: Database,
  groupLabel?: RequestGroupLabel,
): Promise<ActionResult[]> {
  const isOpen = [Screens.AGENT_CHAT, Screens.THREAD].some((screen) => NavigationStore.isScreenInStack(screen));
  const rootIds = isOpen ? getOpenThreadIds() : [];
  return Promise.all(
    rootIds.map(async (rootId) => {
      const fetchAll = (await queryPostReplies(database, rootId).fetchCount()) > PER_PAGE_DEFAULT;
      return fetchPostThread(serverUrl, rootId, {fetchAll, groupLabel});
    }),
  );
}

async function fetchOpenChannel(
  serverUrl: string,
  database: Database,
  groupLabel?: RequestGroupLabel,
): Promise<ActionResult> {
  const channelId = await getCurrentChannelId(database);
  if (!channelId || !(NavigationStore.isScreenInStack(Screens.CHANNEL) || device.isTablet())) {
    return {};
  }
  startDetached(fetchChannelBookmarks(serverUrl, channelId, groupLabel), 'Fetching the bookmarks');
  startDetached(fetchChannelStats(serverUrl, channelId, groupLabel), 'Counting the members');
  startDetached(fetchChannelClassificationValue(serverUrl, channelId), "Fetching a channel's classification");
  const fetched = await fetchPostsForChannel(serverUrl, channelId, {groupLabel});
  // The channel counts as read only once its posts have been fetched. If the user does not see them yet, its message
  // list marks them later: they may have another tab in front, of the browser or of the app.
  if (!('error' in fetched) && isReadingChannel(serverUrl, channelId)) {
    startDetached(
      markChannelAsRead(serverUrl, channelId, {isUpToDate: true, groupLabel}),
      'Marking the channel as read',
    );
    // The synchronisation may have asked before the server heard that the channel was opened.
    await markChannelAsViewed(serverUrl, channelId, {onlyCounts: true, prepareRecordsOnly: false});
  }
  return fetched;
}
