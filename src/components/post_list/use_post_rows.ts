import {useMemo} from 'react';

import {useNow} from '@/components/dates/use_now';
import {useObserved} from '@/database/hooks';
import type {PostModel} from '@/database/models/post';
import {observeSavedPostsByIds} from '@/database/queries/saved_post';
import {useServer} from '@/database/server_context';
import {isExpiredBoRPost} from '@/utils/burn_on_read';
import {type PostListItem, type PostListOptions, preparePostList} from '@/utils/post_rows';
import {serverNow} from '@/utils/server_time';

import {usePostConfig} from './post_config';

type Options = Pick<PostListOptions, 'lastViewedAt' | 'indicateNewMessages' | 'showJoinLeave' | 'isThreadScreen'> & {
  /** Builds the rows in another way than `preparePostList`, for example without combining posts. */
  prepare?: (posts: readonly PostModel[], options: PostListOptions) => PostListItem[];
};

/** The rows of any list under a `PostConfigProvider`. */
export function usePostRows(posts: readonly PostModel[], options: Options = {}) {
  const {lastViewedAt, indicateNewMessages, showJoinLeave, isThreadScreen, prepare = preparePostList} = options;
  const {serverUrl, database} = useServer();
  const {id: currentUserId, username: currentUsername, timezone} = usePostConfig().viewer;
  const savedPostIds = useObserved(() => observeSavedPostsByIds(database), [database]);

  // The rows are made anew whenever this count changes. It can also fall: a clock that is ahead hides posts too early
  // until the server has told its time.
  const burntCount = useNow((now) => posts.filter((post) => isExpiredBoRPost(post, now)).length);

  return useMemo(() => {
    const now = burntCount > 0 ? serverNow(serverUrl) : 0;
    const viewer = {currentUserId, currentUsername, timezone, savedPostIds, now};
    return prepare(posts, {...viewer, lastViewedAt, indicateNewMessages, showJoinLeave, isThreadScreen});
  }, [
    prepare,
    posts,
    burntCount,
    serverUrl,
    currentUserId,
    currentUsername,
    timezone,
    savedPostIds,
    lastViewedAt,
    indicateNewMessages,
    showJoinLeave,
    isThreadScreen,
  ]);
}

export function keyExtractor(row: PostListItem): string {
  return row.type === 'post' ? row.value.currentPost.id : row.value;
}
