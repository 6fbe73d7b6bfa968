import {useEffect, useRef} from 'react';
import {useIntl} from 'react-intl';
import {Text, View} from 'react-native';
import {SafeAreaView} from 'react-native-safe-area-context';
import {combineLatest, of, switchMap} from 'rxjs';

import {switchToChannelById} from '@/actions/remote/channel_switch';
import {Button} from '@/components/button';
import {NavigationButton} from '@/components/header/navigation_button';
import {PostList} from '@/components/post_list/post_list';
import {LoadFailed} from '@/components/states/load_failed';
import {LoadingView} from '@/components/states/loading';
import {Screens} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import type {ChannelModel} from '@/database/models/channel';
import {observeChannel} from '@/database/queries/channel';
import {observeIsCRTEnabled} from '@/database/queries/collapsed_threads';
import {observePost} from '@/database/queries/post';
import type {Database} from '@/database/records/database';
import {useServer} from '@/database/server_context';
import {openAfter} from '@/managers/choice';
import {navigateBack} from '@/managers/navigation/navigate';
import type {PropsOf} from '@/managers/navigation/screen_props';
import {useIsTablet} from '@/platform/device';
import {enterPanel, holdFocus} from '@/platform/focus';
import {changeOpacity, dimmedColor} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {makeStyleSheetFromTheme} from '@/theme/styles';
import {typography} from '@/theme/typography';
import {useDidMount} from '@/utils/hooks/use_did_mount';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

import {Footer, JoinPromptView, MessageNotFound} from './notices';
import {usePermalink} from './use_permalink';

/** A card over the current screen that shows one post among its neighbours. */
export function Permalink({postId, teamName}: PropsOf<typeof Screens.PERMALINK>) {
  const intl = useIntl();
  const styles = getStyles(useTheme());
  const isTablet = useIsTablet();
  const {serverUrl, database} = useServer();
  const {channel, rootId, isCRTEnabled} = useObserved(() => observePlace(database, postId), [database, postId]) ?? {};
  const {outcome, stored, join, retry} = usePermalink(postId, teamName);

  const card = useRef<View>(null);
  useDidMount(() => holdFocus(card.current));
  const posts = outcome && 'posts' in outcome ? outcome.posts : stored;
  const hasPosts = Boolean(channel && posts);
  useEffect(() => {
    if (hasPosts) {
      enterPanel(card.current);
    }
  }, [hasPosts]);

  const [close] = useOneAtATime(navigateBack);
  const [jump] = useOneAtATime(({id, teamId}: ChannelModel) =>
    openAfter(navigateBack, () => switchToChannelById(serverUrl, id, {teamId})),
  );

  const failure = outcome && 'unanswered' in outcome && <LoadFailed onRetry={retry} />;
  const missing = outcome ? failure || undefined : <LoadingView />;
  return (
    <SafeAreaView style={styles.backdrop} testID='permalink.screen'>
      <View
        ref={card}
        role='dialog'
        aria-label={channel?.displayName}
        style={[styles.card, isTablet && styles.tabletCard]}
      >
        <Header channelName={channel?.displayName} isThread={Boolean(isCRTEnabled && rootId)} onClose={close} />
        {!posts && missing}
        {outcome && 'notFound' in outcome && <MessageNotFound onClose={close} />}
        {outcome && 'prompt' in outcome && (
          <JoinPromptView prompt={outcome.prompt} onJoin={() => join(outcome.prompt)} onClose={close} />
        )}
        {posts && channel && (
          <>
            <View style={styles.list}>
              <PostList
                posts={posts}
                footer={missing}
                highlightedId={postId}
                location={Screens.PERMALINK}
                channelId={channel.id}
                rootId={rootId}
                isCRTEnabled={isCRTEnabled}
                lastViewedAt={0}
                showNewMessageLine={false}
                shouldShowJoinLeaveMessages={false}
                highlightPinnedOrSaved={false}
                testID='permalink.post_list'
              />
            </View>
            <Footer>
              <Button
                size='lg'
                text={intl.formatMessage({id: 'mobile.search.jump', defaultMessage: 'Jump to recent messages'})}
                onPress={() => jump(channel)}
                testID='permalink.jump_to_recent_messages.button'
              />
            </Footer>
          </>
        )}
      </View>
    </SafeAreaView>
  );
}

type HeaderProps = {channelName?: string; isThread: boolean; onClose: () => void};

function Header({channelName = '', isThread, onClose}: HeaderProps) {
  const {formatMessage} = useIntl();
  const theme = useTheme();
  const styles = getStyles(theme);
  return (
    <View style={styles.header}>
      <NavigationButton
        iconName='close'
        iconSize={24}
        color={dimmedColor(theme)}
        onPress={() => onClose()}
        accessibilityLabel={formatMessage({id: 'channel_info.close', defaultMessage: 'Close'})}
        testID='permalink.close.button'
      />
      <View style={styles.titles}>
        <Text role='heading' numberOfLines={1} style={styles.title}>
          {isThread ? formatMessage({id: 'thread.header.thread', defaultMessage: 'Thread'}) : channelName}
        </Text>
        {isThread && (
          <Text numberOfLines={1} style={styles.subtitle}>
            {formatMessage({id: 'thread.header.thread_in', defaultMessage: 'in {channelName}'}, {channelName})}
          </Text>
        )}
      </View>
    </View>
  );
}

function observePlace(database: Database, postId: string) {
  return observePost(database, postId).pipe(
    switchMap((post) =>
      combineLatest({
        channel: post ? observeChannel(database, post.channelId) : of(undefined),
        rootId: of(post?.rootId),
        isCRTEnabled: observeIsCRTEnabled(database),
      }),
    ),
  );
}

const getStyles = makeStyleSheetFromTheme((theme) => ({
  backdrop: {flex: 1, flexDirection: 'row', justifyContent: 'center', backgroundColor: 'rgba(0,0,0,0.5)'},
  card: {
    flex: 1,
    maxWidth: 680,
    marginHorizontal: 10,
    marginVertical: 20,
    overflow: 'hidden',
    borderWidth: 1,
    borderRadius: 12,
    borderColor: changeOpacity(theme.centerChannelColor, 0.16),
    backgroundColor: theme.centerChannelBg,
  },
  tabletCard: {marginVertical: 60},
  header: {height: 56, flexDirection: 'row', alignItems: 'center', paddingLeft: 12, paddingRight: 46},
  titles: {flex: 1},
  title: {...typography('Heading', 300), textAlign: 'center', color: theme.centerChannelColor},
  subtitle: {...typography('Body', 75), textAlign: 'center', color: dimmedColor(theme)},
  list: {flex: 1, borderTopWidth: 1, borderColor: changeOpacity(theme.centerChannelColor, 0.16)},
}));
