import {useCallback, useMemo} from 'react';

import {Events} from '@/constants/events';
import type {ScreenName} from '@/constants/screens';
import {useObserved} from '@/database/hooks';
import type {PostModel} from '@/database/models/post';
import {observeSavedPostsByIds} from '@/database/queries/saved_post';
import {useServer} from '@/database/server_context';
import {events} from '@/platform/events';
import {nextFrame} from '@/platform/time';
import {type PostListItem, type PostListOptions, preparePostList} from '@/utils/post_rows';

import {usePostConfig} from './post_config';

type Options = Pick<PostListOptions, 'lastViewedAt' | 'indicateNewMessages' | 'showJoinLeave' | 'isThreadScreen'> & {
  /** Builds the rows, for a list that does not combine posts. */
  prepare?: (posts: readonly PostModel[], options: PostListOptions) => PostListItem[];
};

/** Any visible part of a row counts: a post taller than the screen could never show a given share of its height. */
export const VIEWABILITY_CONFIG = {itemVisiblePercentThreshold: 0, minimumViewTime: 100};

/** The rows of any list under a `PostConfigProvider`, and the function that the list calls with the rows in view. */
export function usePostRows(posts: readonly PostModel[], location: ScreenName, options: Options = {}) {
  const {lastViewedAt, indicateNewMessages, showJoinLeave, isThreadScreen, prepare = preparePostList} = options;
  const {database} = useServer();
  const {id: currentUserId, username: currentUsername, timezone} = usePostConfig().viewer;
  const savedPostIds = useObserved(() => observeSavedPostsByIds(database), [database]);

  const rows = useMemo(() => {
    const viewer = {currentUserId, currentUsername, timezone, savedPostIds};
    return prepare(posts, {...viewer, lastViewedAt, indicateNewMessages, showJoinLeave, isThreadScreen});
  }, [
    prepare,
    posts,
    currentUserId,
    currentUsername,
    timezone,
    savedPostIds,
    lastViewedAt,
    indicateNewMessages,
    showJoinLeave,
    isThreadScreen,
  ]);

  // Announces which posts are in view. Nothing listens today, because pictures load together with their row.
  const reportViewable = useCallback(
    (viewable: readonly {item: PostListItem}[]) => {
      const keys = viewable.flatMap(({item}) => (item.type === 'post' ? `${location}-${keyExtractor(item)}` : []));
      if (keys.length > 0) {
        nextFrame(() => events.emit(Events.ITEM_IN_VIEWPORT, Object.fromEntries(keys.map((key) => [key, true]))));
      }
    },
    [location],
  );

  return {rows, reportViewable};
}

export function keyExtractor(row: PostListItem): string {
  return row.type === 'post' ? row.value.currentPost.id : row.value;
}
