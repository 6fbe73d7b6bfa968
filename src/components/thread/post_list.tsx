import {useEffect, useMemo, useRef} from 'react';
import {StyleSheet, View} from 'react-native';

import {fetchPostThread} from '@/actions/remote/post';
import {markThreadAsRead} from '@/actions/remote/thread';
import {whenFirstRowsReady} from '@/components/post_list/first_rows';
import {PostList} from '@/components/post_list/post_list';
import {observeThreadOverview} from '@/components/post_list/thread_overview';
import {useMorePages} from '@/components/post_list/use_more_pages';
import {useNextTry} from '@/components/post_list/use_next_try';
import {LoadFailed} from '@/components/states/load_failed';
import {Loading} from '@/components/states/loading';
import {Events} from '@/constants/events';
import {Screens} from '@/constants/screens';
import {useObservedAll} from '@/database/hooks';
import type {PostModel} from '@/database/models/post';
import {observeMyChannel} from '@/database/queries/channel';
import {observeIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {observeConfigValue} from '@/database/queries/config';
import {observeShownReplies} from '@/database/queries/shown_posts';
import {observeTeamIdByThreadId, observeThreadById} from '@/database/queries/thread';
import type {Database} from '@/database/records/database';
import {useServer, useServerUrl} from '@/database/server_context';
import {useCurrentThreadId} from '@/managers/reading';
import {useIsSeen} from '@/managers/security/cover';
import {startDetached} from '@/utils/detached';
import {useFetchingThreadState, useHasThreadFetchFailed} from '@/utils/fetching_threads';
import {useAppEvent} from '@/utils/hooks/use_app_event';
import {useDebounce} from '@/utils/hooks/use_debounce';
import {useLatestCallback} from '@/utils/hooks/use_latest_callback';
import {isPostEphemeral, isPostPendingOrFailed} from '@/utils/post';
import {select} from '@/utils/select';
import {isMinimumServerVersion} from '@/utils/server_version';

const END_PAUSE_MS = 500;

export function ThreadPostList({rootPost}: {rootPost: PostModel}) {
  const {serverUrl, database} = useServer();
  const stored = useObservedAll(
    () => observeThreadPosts(serverUrl, database, rootPost),
    [serverUrl, database, rootPost],
  );
  return stored && <Replies rootPost={rootPost} {...stored} />;
}

function observeThreadPosts(serverUrl: string, database: Database, rootPost: PostModel) {
  const {id: rootId, channelId} = rootPost;
  return {
    replies: observeShownReplies(database, rootId).pipe(
      whenFirstRowsReady(database, (replies) => [...replies, rootPost]),
    ),
    // Loaded together with the posts. If its row came later, it would push the root up.
    overview: observeThreadOverview(serverUrl, database, rootId),
    thread: observeThreadById(database, rootId),
    teamId: observeTeamIdByThreadId(database, rootId),
    isCRTEnabled: observeIsCRTEnabled(database),
    channelViewedAt: select(observeMyChannel(database, channelId), (member) => member?.viewedAt),
    canPage: select(observeConfigValue(database, 'Version'), (version) => isMinimumServerVersion(version, 6, 7)),
  };
}

type Props = {
  rootPost: PostModel;
  replies: PostModel[];
  thread?: {isFollowing: boolean; viewedAt: number};
  teamId?: string;
  isCRTEnabled: boolean;
  channelViewedAt?: number;
  canPage: boolean;
};

function Replies({rootPost, replies, thread, teamId = '', isCRTEnabled, channelViewedAt, canPage}: Props) {
  const serverUrl = useServerUrl();
  const rootId = rootPost.id;
  const isFetching = useFetchingThreadState(serverUrl, rootId);
  const {hasFailed, fetchAgain} = useFetchAgain(rootPost);
  const posts = useMemo(() => [...replies, rootPost], [replies, rootPost]);
  const sent = replies.filter((post) => !isPostPendingOrFailed(post) && !isPostEphemeral(post));
  const fetchOlder = useOlderReplies(rootId, canPage && !isFetching ? sent.at(-1) : undefined);
  useMarkAsRead(rootId, teamId, isCRTEnabled && Boolean(thread?.isFollowing), sent.at(0)?.createAt ?? 0);
  const spinner = isFetching ? <Loading themeColor='centerChannelColor' /> : undefined;
  const firstReplies = hasFailed ? <LoadFailed onRetry={fetchAgain} /> : spinner;
  return (
    <PostList
      channelId={rootPost.channelId}
      rootId={rootId}
      posts={posts}
      location={Screens.THREAD}
      isCRTEnabled={isCRTEnabled}
      lastViewedAt={isCRTEnabled ? (thread?.viewedAt ?? 0) : channelViewedAt}
      shouldShowJoinLeaveMessages={false}
      showMoreMessages={isCRTEnabled}
      disablePullToRefresh={isFetching}
      onEndReached={fetchOlder}
      header={replies.length === 0 ? firstReplies : undefined}
      footer={<View style={styles.footer} />}
      contentStyle={styles.content}
      testID='thread.post_list'
    />
  );
}

/** Fetches a thread again when its stored posts are outdated, and after a failure, for as long as that may help. */
function useFetchAgain({id: rootId, channelId}: PostModel) {
  const serverUrl = useServerUrl();
  const hasFailed = useHasThreadFetchFailed(serverUrl, rootId);
  const isFetching = useFetchingThreadState(serverUrl, rootId);
  const fetchAgain = useLatestCallback(() =>
    startDetached(fetchPostThread(serverUrl, rootId), 'Fetching a thread again'),
  );
  useAppEvent(Events.POST_DELETED_FOR_CHANNEL, (emptied) => {
    if (emptied.serverUrl === serverUrl && emptied.channelId === channelId) {
      startDetached(fetchPostThread(serverUrl, rootId, {fetchAll: true}), 'Fetching an outdated thread');
    }
  });
  useNextTry({hasFailed, isTrying: isFetching}, fetchAgain);
  return {hasFailed, fetchAgain};
}

/** Returns the function that fetches the replies before `oldest`, as long as there may be more. */
function useOlderReplies(rootId: string, oldest: PostModel | undefined) {
  const serverUrl = useServerUrl();
  // Every page repeats the root.
  const {mayAsk, takePage} = useMorePages(oldest?.id, 1);

  async function fetchPage() {
    if (oldest) {
      takePage(await fetchPostThread(serverUrl, rootId, {fromPost: oldest.id, fromCreateAt: oldest.createAt}));
    }
  }

  const fetchSoon = useDebounce(() => startDetached(fetchPage(), 'Fetching older replies'), END_PAUSE_MS);
  return oldest && mayAsk ? fetchSoon : undefined;
}

/** Marks a followed thread read when it opens, and again for each reply that comes while the user looks at it. */
function useMarkAsRead(rootId: string, teamId: string, isFollowed: boolean, newestAt: number) {
  const serverUrl = useServerUrl();
  const isCurrent = useCurrentThreadId() === rootId;
  const isSeen = useIsSeen() && isCurrent;
  const awaitsFirstLook = useRef(isFollowed);
  const markedAt = useRef(newestAt);

  useEffect(() => {
    if (isSeen && awaitsFirstLook.current) {
      awaitsFirstLook.current = false;
      startDetached(markThreadAsRead(serverUrl, teamId, rootId), 'Marking a thread read');
    }
  }, [serverUrl, teamId, rootId, isSeen]);

  useEffect(() => {
    if (isFollowed && isSeen && newestAt > markedAt.current) {
      markedAt.current = newestAt;
      startDetached(markThreadAsRead(serverUrl, teamId, rootId, {updateLastViewed: false}), 'Marking a thread read');
    }
  }, [serverUrl, teamId, rootId, isFollowed, isSeen, newestAt]);
}

const styles = StyleSheet.create({
  content: {marginTop: 10},
  footer: {height: 20},
});
