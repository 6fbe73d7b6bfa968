import {type ReactElement, useCallback, useEffect, useRef} from 'react';
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native';
import Animated from 'react-native-reanimated';

import {deletions, pins} from '@/actions/remote/post_change';
import {savedPosts} from '@/actions/remote/preference';
import {type ScreenName, Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import type {PostModel} from '@/database/models/post';
import {observeIsChannelAutotranslated} from '@/database/queries/channel';
import {useServer} from '@/database/server_context';
import {noteMessagesDrawn} from '@/managers/reading';
import {InvertedList, useListMover, type ViewableRow} from '@/platform/lists';
import {afterFrame} from '@/platform/time';
import {useDefaultHeaderHeight} from '@/utils/hooks/use_header_height';
import {getDateForDateLine, type PostListItem, START_OF_NEW_MESSAGES} from '@/utils/post_rows';

import {DateSeparator} from './date_separator';
import {INITIAL_BATCH_TO_RENDER} from './first_rows';
import {MoreMessages, type MoreMessagesRef} from './more_messages';
import {NewMessagesLine} from './new_messages_line';
import {NewestEnd} from './newest_end';
import {Post} from './post/post';
import {PostConfigProvider} from './post_config';
import {ScrollToEndView} from './scroll_to_end_view';
import {CombinedUserActivity} from './system/combined_user_activity';
import {ThreadOverview} from './thread_overview';
import {useComposerRoom, useKeyboardScroll} from './use_composer_room';
import {useKeepPaging} from './use_keep_paging';
import {useListMetrics} from './use_list_metrics';
import {useNewestEnd} from './use_newest_end';
import {keyExtractor, usePostRows} from './use_post_rows';
import {useReadUpTo} from './use_read_up_to';
import {useRefresh} from './use_refresh';
import {useScrollToPost} from './use_scroll_to_post';
import {useSpokenArrivals} from './use_spoken_arrivals';

export type PostListProps = {
  channelId: string;
  /** Newest first; in a thread the root is the last. */
  posts: readonly PostModel[];
  location: ScreenName;
  rootId?: string;
  lastViewedAt?: number;
  isCRTEnabled?: boolean;
  shouldShowJoinLeaveMessages?: boolean;
  showNewMessageLine?: boolean;
  /** Whether a banner counts the unread messages above the view. */
  showMoreMessages?: boolean;
  /** The post to scroll to and tint. */
  highlightedId?: string;
  highlightPinnedOrSaved?: boolean;
  shouldRenderReplyButton?: boolean;
  disablePullToRefresh?: boolean;
  /** Shown below the newest post. */
  header?: ReactElement;
  /** Shown above the oldest post. */
  footer?: ReactElement;
  onEndReached?: () => void;
  contentStyle?: StyleProp<ViewStyle>;
  testID: string;
};

/** Any visible part of a row counts: a post taller than the screen could never show a given share of its height. */
const VIEWABILITY_CONFIG = {itemVisiblePercentThreshold: 0, minimumViewTime: 100};

const SCROLL_POSITION_CONFIG = {minIndexForVisible: 0, autoscrollToTopThreshold: 60};

/** The posts of a channel or thread, with the newest at the bottom. */
export function PostList(props: PostListProps) {
  return (
    <PostConfigProvider>
      <List key={`${props.channelId} ${props.rootId}`} {...props} />
    </PostConfigProvider>
  );
}

function List(props: PostListProps) {
  const {channelId, posts, location, rootId, highlightedId, testID} = props;
  const {database} = useServer();
  const isPermalink = location === Screens.PERMALINK;
  const list = useListMover();
  const banner = useRef<MoreMessagesRef>(null);
  const headerHeight = useDefaultHeaderHeight();

  const newestEnd = useNewestEnd(list, location, posts.at(0)?.id);
  const rows = usePostRows(posts, {
    lastViewedAt: useReadUpTo(props, !newestEnd.isAway),
    indicateNewMessages: props.showNewMessageLine ?? true,
    showJoinLeave: props.shouldShowJoinLeaveMessages,
    isThreadScreen: location === Screens.THREAD,
  });
  const isAutotranslated =
    useObserved(() => observeIsChannelAutotranslated(database, channelId), [database, channelId]) ?? false;
  const renderRow = useRowRenderer(props, isAutotranslated);
  useSpokenArrivals(rows, {channelId, location, isAutotranslated});
  useReleaseOfWaitingWork(location, posts.length > 0);
  const measureViewable = useListMetrics(props);
  const keepPaging = useKeepPaging(rows, props.onEndReached);
  const {refreshing, refresh} = useRefresh(props, rows.length === 0);
  const composer = useComposerRoom(!isPermalink);
  const {scroll, keyboardDismissMode} = useKeyboardScroll(list, newestEnd.onRest);

  useScrollToPost(list, rows, posts.length, highlightedId);

  function scrollToIndex(index: number, {belowHeader = true} = {}) {
    if (index >= 0) {
      list.scrollToIndex({
        index,
        animated: true,
        viewPosition: 1,
        viewOffset: belowHeader ? -headerHeight : 0,
      });
    }
  }

  function scrollAsFarAsMeasured({index, highestMeasured}: {index: number; highestMeasured: number}) {
    if (!highlightedId) {
      banner.current?.onScrollFailed();
      scrollToIndex(Math.min(index, highestMeasured));
    }
  }

  function onViewableChange(viewable: ViewableRow<PostListItem>[]) {
    measureViewable(viewable);
    keepPaging(viewable);
    banner.current?.onViewableChange(viewable);
  }

  const header = (
    <>
      {props.header}
      {!isPermalink && <NewestEnd onRefresh={refresh} refreshing={refreshing} />}
      <Animated.View style={composer.spacerStyle} />
    </>
  );

  return (
    <View style={styles.area}>
      <Animated.View style={[styles.list, composer.containerStyle]}>
        <InvertedList
          mover={list}
          data={rows}
          keyOf={keyExtractor}
          renderRow={renderRow}
          header={header}
          footer={props.footer}
          initialRows={INITIAL_BATCH_TO_RENDER}
          opensElsewhere={isPermalink}
          batchDelayMs={100}
          windowScreens={10}
          keepPosition={SCROLL_POSITION_CONFIG}
          viewability={VIEWABILITY_CONFIG}
          onViewableChange={onViewableChange}
          onEndReached={props.onEndReached}
          endReachedThreshold={1.5}
          onScrollToIndexFailed={scrollAsFarAsMeasured}
          scroll={scroll}
          keyboardDismissMode={keyboardDismissMode}
          refreshing={refreshing}
          onRefresh={refresh}
          refreshOffset={composer.height}
          contentStyle={props.contentStyle}
          testID={`${testID}.flat_list`}
        />
      </Animated.View>
      {!isPermalink && (
        <ScrollToEndView
          ref={list.coverRef}
          onPress={newestEnd.scrollToEnd}
          isNewMessage={newestEnd.isNewMessage}
          showScrollToEndBtn={newestEnd.isAway}
          location={location}
        />
      )}
      {props.showMoreMessages && (
        <MoreMessages
          ref={banner}
          coverRef={list.coverRef}
          channelId={channelId}
          threadId={props.isCRTEnabled ? rootId : undefined}
          rows={rows}
          newMessageLineIndex={rows.findIndex(({type}) => type === START_OF_NEW_MESSAGES)}
          scrollToIndex={scrollToIndex}
          testID={`${testID}.more_messages_button`}
        />
      )}
    </View>
  );
}

/** Releases the work that waits for an opening channel or thread. Drawing its messages takes several frames. */
function useReleaseOfWaitingWork(location: ScreenName, hasPosts: boolean) {
  useEffect(() => {
    if (location === Screens.CHANNEL || location === Screens.THREAD) {
      afterFrames(4, noteMessagesDrawn);
    }
  }, [location, hasPosts]);
}

function afterFrames(count: number, run: () => void) {
  afterFrame(count > 1 ? () => afterFrames(count - 1, run) : run);
}

/** All rows are rebuilt whenever a post arrives, so they pass only records and plain values to the memoised views. */
function useRowRenderer(props: PostListProps, isChannelAutotranslated: boolean) {
  const {location, rootId, highlightedId, isCRTEnabled, highlightPinnedOrSaved, testID} = props;
  const {shouldRenderReplyButton = true, shouldShowJoinLeaveMessages: showJoinLeave = false} = props;
  const {serverUrl} = useServer();
  const [saving, pinning, deleting] = [savedPosts, pins, deletions].map((choices) => choices.useAll(serverUrl));

  return useCallback(
    (row: PostListItem) => {
      switch (row.type) {
        case 'date':
          return <DateSeparator date={getDateForDateLine(row.value)} />;
        case 'start-of-new-messages':
          return <NewMessagesLine testID={`${testID}.new_messages_line`} />;
        case 'thread-overview':
          return rootId ? <ThreadOverview rootId={rootId} testID={`${testID}.thread_overview`} /> : null;
        case 'user-activity':
          return (
            <CombinedUserActivity
              postId={row.value}
              location={location}
              showJoinLeave={showJoinLeave}
              testID={`${testID}.combined_user_activity`}
            />
          );
        case 'post': {
          const {currentPost: post, isSaved, ...surroundings} = row.value;
          return (
            <Post
              {...surroundings}
              post={post}
              isSaved={saving.get(post.id)?.value ?? isSaved}
              isPinned={pinning.get(post.id)?.value}
              isBeingDeleted={deleting.has(post.id)}
              location={location}
              rootId={rootId}
              highlight={post.id === highlightedId}
              highlightPinnedOrSaved={highlightPinnedOrSaved}
              skipSavedHeader={location === Screens.THREAD && post.id === rootId}
              shouldRenderReplyButton={shouldRenderReplyButton}
              isCRTEnabled={isCRTEnabled}
              isChannelAutotranslated={isChannelAutotranslated}
              testID={`${testID}.post`}
            />
          );
        }
      }
    },
    [
      saving,
      pinning,
      deleting,
      location,
      rootId,
      highlightedId,
      highlightPinnedOrSaved,
      shouldRenderReplyButton,
      showJoinLeave,
      isCRTEnabled,
      isChannelAutotranslated,
      testID,
    ],
  );
}

const styles = StyleSheet.create({
  area: {flex: 1, overflow: 'hidden'},
  list: {flex: 1},
});
