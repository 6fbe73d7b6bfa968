import {type ReactElement} from 'react';
import {StyleSheet} from 'react-native';
import Animated, {useAnimatedStyle} from 'react-native-reanimated';
import {SafeAreaView} from 'react-native-safe-area-context';

import {NavHeader} from '@/components/header/nav_header';
import {RoundedHeaderContext} from '@/components/header/rounded_header_context';
import {GatheredPosts} from '@/components/post_list/gathered_posts';
import {PostConfigProvider} from '@/components/post_list/post_config';
import {PostWithChannelInfo} from '@/components/post_list/post_with_channel_info';
import {useTabSlide} from '@/components/tabs/use_tab_slide';
import {useOutageWarning} from '@/components/use_outage';
import type {HomeTab} from '@/constants/screens';
import type {PostModel} from '@/database/models/post';
import {useFocusedScreen} from '@/managers/navigation/store';
import {useCollapsibleHeader} from '@/utils/hooks/use_collapsible_header';
import {useDidUpdate} from '@/utils/hooks/use_did_update';
import {useFetchOnOpen} from '@/utils/hooks/use_fetch_on_open';
import {useMeasuredSize} from '@/utils/hooks/use_measured_size';

type Props = {
  tab: HomeTab;
  title: string;
  subtitle: string;
  posts?: readonly PostModel[];
  /** Runs whenever the tab comes to the top, and when its list is pulled down. */
  load: () => Promise<unknown>;
  empty: ReactElement;
  skipSavedPostsHighlight?: boolean;
};

/** A tab of the home that lists posts of all channels under a large title. */
export function TabPostList({tab, title, subtitle, posts, load, empty, skipSavedPostsHighlight}: Props) {
  const fetching = useFetchOnFocus(tab, load);
  const slide = useTabSlide(tab);
  const [height = 0, measure] = useMeasuredSize('height');
  const {scrollRef, listScroll, scrollValue, scrollPaddingTop, headerHeight, headerOffset} = useCollapsibleHeader(
    true,
    snapTo,
  );
  const edge = useAnimatedStyle(() => ({top: headerHeight.get()}));

  function snapTo(offset: number) {
    scrollRef.current?.scrollToOffset({offset, animated: true});
  }

  // Even a short list can be scrolled until the large title is gone.
  const minHeight = posts?.length ? height + headerOffset : 0;
  const warning = useOutageWarning();
  return (
    <SafeAreaView edges={['left', 'right']} style={styles.fill} testID={`${tab}.screen`}>
      <NavHeader
        isLargeTitle
        showBackButton={false}
        title={title}
        subtitle={subtitle}
        warning={warning}
        scrollValue={scrollValue}
      />
      <Animated.View style={[styles.fill, slide]} onLayout={measure}>
        <Animated.View style={edge}>
          <RoundedHeaderContext />
        </Animated.View>
        <PostConfigProvider>
          <GatheredPosts
            posts={posts}
            location={tab}
            renderPost={(post) => (
              <PostWithChannelInfo post={post} location={tab} skipSavedPostsHighlight={skipSavedPostsHighlight} />
            )}
            fetching={fetching}
            empty={empty}
            underHeader={{ref: scrollRef, scroll: listScroll, top: scrollPaddingTop, minHeight}}
          />
        </PostConfigProvider>
      </Animated.View>
    </SafeAreaView>
  );
}

function useFetchOnFocus(tab: HomeTab, load: Props['load']) {
  const fetching = useFetchOnOpen(load);
  const isFocused = useFocusedScreen() === tab;
  useDidUpdate(() => {
    // The first load begins when the tab opens, just before it gets the focus.
    if (isFocused && !fetching.isLoading) {
      fetching.reload();
    }
  }, [isFocused]);
  return fetching;
}

const styles = StyleSheet.create({fill: {flex: 1}});
