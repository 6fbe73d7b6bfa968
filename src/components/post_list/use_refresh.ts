import {useState} from 'react';

import {removePosts} from '@/actions/local/post';
import {fetchPostThread, refreshPostsForChannel} from '@/actions/remote/post';
import {PostTypes} from '@/constants/post';
import {Screens} from '@/constants/screens';
import {useServerUrl} from '@/database/server_context';
import {tellingFailure} from '@/managers/snack_bar';
import {startDetached} from '@/utils/detached';

import type {PostListProps} from './post_list';

/** Refreshes the list when it is pulled: fetches new posts, and removes the notices that only this user sees. */
export function useRefresh(
  {channelId, rootId, posts, location, disablePullToRefresh}: PostListProps,
  isEmpty: boolean,
) {
  const serverUrl = useServerUrl();
  const [refreshing, setRefreshing] = useState(false);

  async function fetchNewer() {
    if (location === Screens.CHANNEL) {
      await tellingFailure(refreshPostsForChannel(serverUrl, channelId, isEmpty));
    } else if (location === Screens.THREAD && rootId) {
      await tellingFailure(fetchPostThread(serverUrl, rootId));
    }
  }

  async function refresh() {
    if (!disablePullToRefresh) {
      setRefreshing(true);
      await fetchNewer();
      await removePosts(
        serverUrl,
        posts.filter(({type}) => type === PostTypes.EPHEMERAL),
      );
      setRefreshing(false);
    }
  }

  return {refreshing, refresh: () => startDetached(refresh(), 'Refreshing posts')};
}
