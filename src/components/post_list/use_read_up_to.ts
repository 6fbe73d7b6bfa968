import {useEffect, useState} from 'react';

import {resetMessageCount} from '@/actions/local/channel_unread';
import {Screens} from '@/constants/screens';
import {useServerUrl} from '@/database/server_context';
import {useIsSeen} from '@/managers/security/cover';
import {startDetached} from '@/utils/detached';
import {isUnread} from '@/utils/post_rows';
import {serverNow} from '@/utils/server_time';

import {usePostConfig} from './post_config';
import type {PostListProps} from './post_list';

/** If more posts arrive at a time, as after an outage, they push each other out of view before they are read. */
const READ_AT_A_GLANCE = 3;

/**
 * The time after which posts count as new. It moves on by itself while the user has read everything and watches new
 * posts arrive at the end of the list.
 */
export function useReadUpTo({channelId, location, posts, lastViewedAt}: PostListProps, isAtEnd: boolean) {
  const serverUrl = useServerUrl();
  const currentUserId = usePostConfig().viewer.id;
  const isWatching = useIsSeen() && isAtEnd;
  const newestAt = posts.at(0)?.createAt ?? 0;
  const [openedAt] = useState(() => serverNow(serverUrl));
  const [last, setLast] = useState({lastViewedAt, newestAt, readUpTo: lastViewedAt});

  if (last.lastViewedAt !== lastViewedAt) {
    setLast({lastViewedAt, newestAt, readUpTo: lastViewedAt});
  } else if (last.newestAt !== newestAt) {
    const viewer = {indicateNewMessages: true, lastViewedAt: last.readUpTo, currentUserId};
    const unread = posts.filter((post) => isUnread(post, viewer));
    const areAllLive = unread.every(({createAt}) => createAt > Math.max(openedAt, last.newestAt));
    const areRead = isWatching && areAllLive && unread.length <= READ_AT_A_GLANCE;
    setLast({lastViewedAt, newestAt, readUpTo: (areRead ? unread.at(0)?.createAt : undefined) ?? last.readUpTo});
  }

  // Resets the count of unread messages, or the banner would next count those that the user has watched arrive.
  const watchedUpTo = location === Screens.CHANNEL && last.readUpTo !== lastViewedAt && last.readUpTo;
  useEffect(() => {
    if (watchedUpTo) {
      startDetached(resetMessageCount(serverUrl, channelId), 'Resetting the unread count');
    }
  }, [serverUrl, channelId, watchedUpTo]);

  return last.readUpTo;
}
