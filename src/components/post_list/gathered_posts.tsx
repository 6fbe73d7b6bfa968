import type {ReactElement} from 'react';
import {type FlatList, StyleSheet} from 'react-native';
import Animated, {type AnimatedRef} from 'react-native-reanimated';

import {RefreshButton} from '@/components/button/refresh_button';
import {LoadFailed} from '@/components/states/load_failed';
import {Loading} from '@/components/states/loading';
import type {ScreenName} from '@/constants/screens';
import type {PostModel} from '@/database/models/post';
import {type ListScroll, refreshControl} from '@/platform/lists';
import type {Fetching} from '@/utils/hooks/use_fetch_on_open';
import {getDateForDateLine, type PostListOptions, selectOrderedPosts} from '@/utils/post_rows';

import {DateSeparator} from './date_separator';
import {keyExtractor, usePostRows} from './use_post_rows';

type Props = {
  /** Newest first; `undefined` while they are being read. */
  posts?: readonly PostModel[];
  location: ScreenName;
  renderPost: (post: PostModel) => ReactElement;
  /** Makes it possible to refresh the list. The button for that takes the place of `header`. */
  fetching?: Fetching;
  header?: ReactElement;
  empty: ReactElement;
  /** For a list that scrolls under a large title: `top` is the title's height. */
  underHeader?: {ref: AnimatedRef<FlatList>; scroll: ListScroll; top: number; minHeight: number};
};

const NO_POSTS: PostModel[] = [];

/** A list of posts without their conversation, like the saved or pinned ones. It needs a `PostConfigProvider`. */
export function GatheredPosts({posts, location, renderPost, fetching, header, empty, underHeader}: Props) {
  const rows = usePostRows(posts ?? NO_POSTS, {prepare: withDaysAbove});
  const refresh = fetching && {refreshing: fetching.isRefreshing, onRefresh: fetching.refresh};
  const isLoading = !posts || fetching?.isLoading;
  const nothing = fetching?.hasFailed ? <LoadFailed onRetry={fetching.reload} /> : empty;
  return (
    <Animated.FlatList
      ref={underHeader?.ref}
      {...underHeader?.scroll}
      data={rows}
      keyExtractor={keyExtractor}
      renderItem={({item}) =>
        item.type === 'post' ? (
          renderPost(item.value.currentPost)
        ) : (
          <DateSeparator date={getDateForDateLine(item.value)} />
        )
      }
      refreshControl={refresh && refreshControl({...refresh, offset: underHeader?.top})}
      ListHeaderComponent={refresh ? <RefreshButton {...refresh} /> : header}
      ListEmptyComponent={
        isLoading ? <Loading size='large' themeColor='buttonBg' containerStyle={styles.loading} /> : nothing
      }
      contentContainerStyle={[styles.content, {paddingTop: underHeader?.top, minHeight: underHeader?.minHeight}]}
      testID={`${location}.post_list`}
    />
  );
}

function withDaysAbove(posts: readonly PostModel[], options: PostListOptions) {
  return selectOrderedPosts([...posts].reverse(), options).reverse();
}

const styles = StyleSheet.create({content: {flexGrow: 1}, loading: {flex: 1, justifyContent: 'center'}});
