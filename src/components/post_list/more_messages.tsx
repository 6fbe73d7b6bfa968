import {type Ref, useEffect, useImperativeHandle, useRef, useState} from 'react';
import {useIntl} from 'react-intl';
import Animated, {useAnimatedStyle, withSpring} from 'react-native-reanimated';
import {distinctUntilChanged, map, take} from 'rxjs';

import {resetMessageCount} from '@/actions/local/channel_unread';
import {FormattedText} from '@/components/formatted_text';
import {TouchFeedback} from '@/components/press/touch_feedback';
import {Loading} from '@/components/states/loading';
import {VimbraIcon} from '@/components/vimbra_icon';
import {aroundText} from '@/constants/view';
import {useObserved} from '@/database/hooks';
import {observeMyChannel} from '@/database/queries/channel';
import {observeThreadById} from '@/database/queries/thread';
import type {Database} from '@/database/records/database';
import {useServer} from '@/database/server_context';
import {dropSecondPress} from '@/platform/focus';
import type {ListMover} from '@/platform/lists';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {startDetached} from '@/utils/detached';
import {useLatestCallback} from '@/utils/hooks/use_latest_callback';
import type {PostListItem} from '@/utils/post_rows';

import {usePostConfig} from './post_config';
import {useIsLoadingPosts} from './use_is_loading_posts';

export type MoreMessagesRef = {
  onViewableChange: (viewable: readonly {index: number}[]) => void;
  onScrollFailed: () => void;
};

type Props = {
  ref: Ref<MoreMessagesRef>;
  coverRef: ListMover['coverRef'];
  channelId: string;
  /** Set if the list shows a thread that counts its own unread replies. */
  threadId?: string;
  rows: PostListItem[];
  newMessageLineIndex: number;
  scrollToIndex: (index: number, options?: {belowHeader?: boolean}) => void;
  testID: string;
};

/** A long text takes two lines. */
const HIDDEN_TOP = -aroundText(60);
const SPRING = {mass: 1, stiffness: 100, damping: 14};
/** After a change, the list tells within this time what is in view. */
const VIEW_IS_KNOWN_MS = 200;

/** Tells how many unread messages lie above the view, until the user has reached the first of them. */
export function MoreMessages({
  ref,
  coverRef,
  channelId,
  threadId,
  rows,
  newMessageLineIndex: line,
  scrollToIndex,
  testID,
}: Props) {
  const {serverUrl, database} = useServer();
  const {id: ownId} = usePostConfig().viewer;
  const unread = useObserved(() => observeUnread(database, channelId, threadId), [database, channelId, threadId]);
  const [banner, setBanner] = useState({isShown: false, count: 0});
  const isScrolling = useRef(false);
  const hasAutoScrolled = useRef(false);
  const settled = useRef<typeof unread>(undefined);
  /** The newest message's time when the user had last seen all, or dismissed the banner. */
  const settledAt = useRef(0);
  const viewable = useRef<readonly {index: number}[]>([]);

  const isNew = (row: PostListItem) =>
    row.type === 'post' && row.value.currentPost.userId !== ownId && timeOf(row) > settledAt.current;

  function settle({resetsChannel}: {resetsChannel: boolean}) {
    settledAt.current = timeOf(rows.find(({type}) => type === 'post'));
    setBanner((last) => (last.isShown ? {...last, isShown: false} : last));
    if (settled.current !== unread) {
      settled.current = unread;
      if (resetsChannel) {
        startDetached(resetMessageCount(serverUrl, channelId), 'Resetting the unread count');
      }
    }
  }

  function onViewableChange(rowsInView: readonly {index: number}[]) {
    isScrolling.current = false;
    viewable.current = rowsInView;
    compare();
  }

  function compare() {
    const top = viewable.current.at(-1)?.index;
    if (line <= 0 || top === undefined || !unread || unread.isManualUnread) {
      return;
    }
    if (top >= line) {
      if (viewable.current[0].index === 0 && !hasAutoScrolled.current) {
        hasAutoScrolled.current = true;
        // If even the row above the line is in view, there is no need to scroll. That would only hold the list there
        // while more posts come.
        if (top === line) {
          scrollToIndex(line, {belowHeader: false});
        }
      }
      settle({resetsChannel: !threadId});
      return;
    }
    // Neither number is complete: events do not count messages that come with others in one answer, and older ones may
    // not be loaded yet.
    const counted = settled.current === unread ? 0 : unread.unreadCount;
    const countedAbove = counted - rows.slice(0, top).filter(({type}) => type === 'post').length;
    const count = Math.max(countedAbove, rows.slice(top, line).filter(isNew).length);
    if (count > 0) {
      setBanner({isShown: true, count});
    } else if (viewable.current[0].index === 0) {
      // The user watches the new messages come, although the line above them has left the view.
      settle({resetsChannel: !threadId});
    }
  }

  // What is unread can be known later than what is in view, above all on a slow device.
  const compareAgain = useLatestCallback(compare);
  useEffect(() => {
    const timer = setTimeout(compareAgain, VIEW_IS_KNOWN_MS);
    return () => clearTimeout(timer);
  }, [compareAgain, line, unread]);
  useImperativeHandle(ref, () => ({onViewableChange, onScrollFailed: () => void (isScrolling.current = false)}));

  function scrollToLine() {
    if (!isScrolling.current) {
      isScrolling.current = true;
      scrollToIndex(line);
    }
  }

  const dismiss = () => settle({resetsChannel: true});

  const shown = {...banner, coverRef, channelId, testID};
  return <Banner {...shown} onPress={scrollToLine} onDismiss={dismiss} />;
}

function timeOf(row?: PostListItem): number {
  return row?.type === 'post' ? row.value.currentPost.createAt : 0;
}

function observeUnread(database: Database, channelId: string, threadId?: string) {
  if (threadId) {
    // Opening the thread marks it as read, so only the count from before that is useful.
    return observeThreadById(database, threadId).pipe(
      take(1),
      map((thread) => ({unreadCount: thread?.unreadReplies ?? 0, isManualUnread: false})),
    );
  }
  return observeMyChannel(database, channelId).pipe(
    map((member) => ({unreadCount: member?.messageCount ?? 0, isManualUnread: member?.manuallyUnread ?? false})),
    distinctUntilChanged((a, b) => a.unreadCount === b.unreadCount && a.isManualUnread === b.isManualUnread),
  );
}

type BannerProps = Pick<Props, 'coverRef' | 'channelId' | 'testID'> & {
  isShown: boolean;
  count: number;
  onPress: () => void;
  onDismiss: () => void;
};

function Banner({coverRef, channelId, isShown, count, onPress, onDismiss, testID}: BannerProps) {
  const intl = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  const isLoading = useIsLoadingPosts(channelId);
  useEffect(dropSecondPress, [isShown]);
  const placement = useAnimatedStyle(() => ({
    transform: [{translateY: withSpring(isShown ? 0 : HIDDEN_TOP, SPRING)}],
  }));

  return (
    <Animated.View ref={coverRef} style={[styles.bar, placement]} aria-hidden={!isShown}>
      <TouchFeedback onPress={onPress} disabled={!isShown} style={styles.main} testID={testID}>
        {isLoading && isShown ? (
          <Loading size={18} themeColor='buttonColor' />
        ) : (
          <VimbraIcon name='arrow-up' size={18} color={theme.buttonColor} />
        )}
        <FormattedText
          id='more_messages.text'
          defaultMessage='{count} new {count, plural, one {message} other {messages}}'
          values={{count}}
          style={styles.label}
        />
      </TouchFeedback>
      <TouchFeedback
        onPress={onDismiss}
        disabled={!isShown}
        style={styles.close}
        accessibilityLabel={intl.formatMessage({id: 'more_messages.dismiss', defaultMessage: 'Dismiss'})}
        testID={`${testID}.dismiss`}
      >
        <VimbraIcon name='close' size={18} color={theme.buttonColor} />
      </TouchFeedback>
    </Animated.View>
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  bar: {
    position: 'absolute',
    top: 8,
    left: 8,
    right: 8,
    minHeight: 40,
    flexDirection: 'row',
    paddingRight: 4,
    borderRadius: 8,
    backgroundColor: theme.buttonBg,
    // The banner waits unseen above the messages, and would be copied with them.
    userSelect: 'none',
    boxShadow: '0 4px 8px rgba(0,0,0,0.16)',
  },
  main: {flex: 1, flexDirection: 'row', alignItems: 'center', gap: 10, paddingLeft: 12},
  label: {...typography('Body', 200, 'SemiBold'), color: theme.buttonColor},
  close: {width: 32, alignItems: 'center', justifyContent: 'center'},
}));
