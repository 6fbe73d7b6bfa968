import {useEffect} from 'react';

import {Screens} from '@/constants/screens';
import {useServerUrl} from '@/database/server_context';
import {PerformanceMetricsManager} from '@/managers/performance_metrics';
import {noteMessagesDrawn} from '@/managers/reading';
import {afterFrame} from '@/platform/time';
import {useDebounce} from '@/utils/hooks/use_debounce';
import {useDidMount} from '@/utils/hooks/use_did_mount';
import {PostListPerformanceTracker} from '@/utils/post_list_performance';
import type {PostListItem} from '@/utils/post_rows';

import type {PostListProps} from './post_list';

/** Enough rows to include the post for which a permalink opens the list. */
export const INITIAL_BATCH_TO_RENDER = 12;

const SETTLED_AFTER = 250;

/** Measures how soon the list shows posts. Returns the function that the list calls with the rows in view. */
export function useListMetrics({channelId, rootId, posts, location}: PostListProps) {
  const serverUrl = useServerUrl();
  const hasPosts = posts.length > 0;

  useEffect(() => {
    if (location !== Screens.CHANNEL && location !== Screens.THREAD) {
      return;
    }
    // Drawing the posts takes several frames. Work that waits for them must not start in between.
    afterFrames(4, noteMessagesDrawn);
    if (hasPosts) {
      PerformanceMetricsManager.finishLoad(location === Screens.THREAD ? 'THREAD' : 'CHANNEL', serverUrl);
      PerformanceMetricsManager.endMetric('mobile_channel_switch', serverUrl);
    }
  }, [hasPosts, location, serverUrl]);

  useDidMount(() => {
    PostListPerformanceTracker.startInitialRender(channelId, rootId, posts.length);
    return () => {
      PostListPerformanceTracker.printSummary(channelId, rootId);
      PostListPerformanceTracker.clearMetrics(channelId, rootId);
    };
  });

  return useDebounce((viewable: readonly {item: PostListItem}[]) => {
    const count = viewable.filter(({item}) => item.type === 'post' || item.type === 'user-activity').length;
    if (count > 0) {
      PostListPerformanceTracker.endInitialRender(channelId, rootId, INITIAL_BATCH_TO_RENDER, count);
    }
  }, SETTLED_AFTER);
}

function afterFrames(count: number, run: () => void) {
  afterFrame(count > 1 ? () => afterFrames(count - 1, run) : run);
}
