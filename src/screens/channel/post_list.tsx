import {useEffect, useMemo, useRef, useState} from 'react';

import {markChannelAsRead, unsetActiveChannelOnServer} from '@/actions/remote/channel_unread';
import {fetchPosts, fetchPostsBefore} from '@/actions/remote/post';
import {PostList} from '@/components/post_list/post_list';
import {useIsLoadingPosts} from '@/components/post_list/use_is_loading_posts';
import {useMorePages} from '@/components/post_list/use_more_pages';
import {LoadFailed} from '@/components/states/load_failed';
import {PER_PAGE_DEFAULT} from '@/constants/headers';
import {PostTypes} from '@/constants/post';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import type {PostModel} from '@/database/models/post';
import {useServer, useServerUrl} from '@/database/server_context';
import {beginReading, isReadingChannel} from '@/managers/reading';
import {useIsSeen} from '@/managers/security/cover';
import {Intro} from '@/screens/channel/intro';
import {startDetached} from '@/utils/detached';
import {isRefusal} from '@/utils/errors';
import {useLatestCallback} from '@/utils/hooks/use_latest_callback';
import {isPostPendingOrFailed} from '@/utils/post';
import {isToCome} from '@/utils/server_time';

import {openStoredPosts} from './stored_posts';

export function ChannelPostList({channelId}: {channelId: string}) {
  const serverUrl = useServerUrl();
  return <ObservedPosts key={`${serverUrl} ${channelId}`} channelId={channelId} />;
}

function ObservedPosts({channelId}: {channelId: string}) {
  const {database} = useServer();
  const [{stored$, depth$}] = useState(() => openStoredPosts(database, channelId));
  const stored = useObserved(() => stored$, [stored$]);
  if (!stored) {
    return null;
  }
  const {posts, isCRTEnabled, nextDepth} = stored.shown;
  return (
    <PagedPosts
      channelId={channelId}
      posts={posts}
      isCRTEnabled={isCRTEnabled}
      lastViewedAt={stored.lastViewedAt}
      wasFetched={stored.wasFetched}
      shouldShowJoinLeaveMessages={stored.showJoinLeave}
      showMoreStored={nextDepth ? () => depth$.next(nextDepth) : undefined}
    />
  );
}

type PagedProps = {
  channelId: string;
  posts: PostModel[];
  isCRTEnabled: boolean;
  lastViewedAt?: number;
  shouldShowJoinLeaveMessages: boolean;
  /** Whether the channel has been opened before. Else there may be messages before the stored ones. */
  wasFetched: boolean;
  /** Shows older stored posts. When there are none, it is undefined, and older posts are fetched from the server. */
  showMoreStored?: () => void;
};

function PagedPosts({showMoreStored, wasFetched, ...list}: PagedProps) {
  const {channelId, posts} = list;
  const {fetchOlder, hasFailed, hasPage, fetchFirst} = useServerPages(channelId, posts);
  useMarkAsRead(channelId, posts);
  const isEmpty = posts.length === 0;
  const isBeginning = wasFetched || hasPage;
  const intro = useMemo(
    () => <Intro channelId={channelId} isEmpty={isEmpty} isBeginning={isBeginning} />,
    [channelId, isEmpty, isBeginning],
  );

  return (
    <PostList
      {...list}
      location={Screens.CHANNEL}
      showMoreMessages
      onEndReached={showMoreStored ?? fetchOlder}
      footer={hasFailed ? <LoadFailed onRetry={fetchFirst} /> : intro}
      testID='channel.post_list'
    />
  );
}

/** Fetches the newest posts when few are stored. `fetchOlder` is undefined while no further page can be fetched. */
function useServerPages(channelId: string, posts: PostModel[]) {
  const serverUrl = useServerUrl();
  const isLoading = useIsLoadingPosts(channelId);
  const oldest = posts.findLast((post) => !isPostPendingOrFailed(post) && post.type !== PostTypes.EPHEMERAL);
  const {mayAsk, hasFailed, hasPage, takePage} = useMorePages(oldest?.id);
  const hasAskedForFirst = useRef(false);
  const askedBefore = useRef('');
  const isShort = posts.length < PER_PAGE_DEFAULT;
  // The list can begin with the same post again, after its posts were fetched anew.
  useEffect(() => {
    askedBefore.current = '';
  }, [oldest?.id]);
  const askForFirst = useLatestCallback(() => startDetached(fetchFirst(), 'Fetching the first posts'));

  useEffect(() => {
    if (isShort && !isLoading && mayAsk && !hasAskedForFirst.current) {
      askForFirst();
    }
  }, [askForFirst, isShort, isLoading, mayAsk]);

  async function fetchFirst() {
    hasAskedForFirst.current = true;
    const page = await fetchPosts(serverUrl, channelId);
    hasAskedForFirst.current = !('error' in page) || isRefusal(page.error);
    takePage(page);
  }

  async function fetchBefore({id}: PostModel) {
    if (askedBefore.current !== id) {
      askedBefore.current = id;
      const page = await fetchPostsBefore(serverUrl, channelId, id);
      if ('error' in page) {
        askedBefore.current = '';
      }
      takePage(page);
    }
  }

  return {
    hasFailed,
    hasPage,
    fetchFirst: askForFirst,
    fetchOlder:
      oldest && mayAsk && !isLoading ? () => startDetached(fetchBefore(oldest), 'Fetching older posts') : undefined,
  };
}

/** Keeps the channel read while the user looks at it, and tells the server when they look away. */
function useMarkAsRead(channelId: string, posts: PostModel[]) {
  const serverUrl = useServerUrl();
  const isSeen = useIsSeen();
  const newest = posts.find((post) => !isPostPendingOrFailed(post) && !isToCome(serverUrl, post.createAt));
  const newestAt = newest?.createAt ?? 0;
  const markedAt = useRef(newestAt);
  // If the channel was opened by a press, the code that opened it tells the server, once the messages are drawn.
  const [isPressed] = useState(() => isReadingChannel(serverUrl, channelId));
  const isTold = useRef(isPressed);

  useEffect(() => {
    if (newestAt > markedAt.current) {
      markedAt.current = newestAt;
      if (isSeen) {
        reportViewed(serverUrl, channelId);
      }
    }
  }, [serverUrl, channelId, newestAt, isSeen]);

  useEffect(() => (isSeen ? beginReading(serverUrl, channelId) : undefined), [serverUrl, channelId, isSeen]);

  useEffect(() => {
    if (!isSeen) {
      return undefined;
    }
    if (!isTold.current) {
      reportViewed(serverUrl, channelId);
    }
    isTold.current = false;
    return () => reportViewed(serverUrl, undefined);
  }, [serverUrl, channelId, isSeen]);
}

function reportViewed(serverUrl: string, channelId: string | undefined) {
  const report = channelId
    ? markChannelAsRead(serverUrl, channelId, {updateLocal: true})
    : unsetActiveChannelOnServer(serverUrl);
  startDetached(report, 'Telling the viewed channel');
}
