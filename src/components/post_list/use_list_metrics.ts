import {useEffect} from 'react';

import {Screens} from '@/constants/screens';
import {useServerUrl} from '@/database/server_context';
import {PerformanceMetricsManager} from '@/managers/performance_metrics';
import {useDebounce} from '@/utils/hooks/use_debounce';
import {useDidMount} from '@/utils/hooks/use_did_mount';
import {PostListPerformanceTracker} from '@/utils/post_list_performance';
import type {PostListItem} from '@/utils/post_rows';

import {INITIAL_BATCH_TO_RENDER} from './first_rows';
import type {PostListProps} from './post_list';

const SETTLED_AFTER = 250;

/** Measures how soon the list shows posts. Returns the function that the list calls with the rows in view. */
export function useListMetrics({channelId, rootId, posts, location}: PostListProps) {
  const serverUrl = useServerUrl();
  const hasPosts = posts.length > 0;

  useEffect(() => {
    if (hasPosts && (location === Screens.CHANNEL || location === Screens.THREAD)) {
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
