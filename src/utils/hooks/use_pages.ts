import {useCallback, useEffect, useState} from 'react';

import {startDetached} from '@/utils/detached';
import {createPages, type FetchPage, type Pages} from '@/utils/pages';

import {useLatestCallback} from './use_latest_callback';

/** Loads enough to fill a screen, and more with each `fetchMore`. */
export function usePages<Item extends {id: string}>(fetchPage: FetchPage<Item>) {
  const fetchLatest = useLatestCallback(fetchPage);
  const [pages] = useState(() => createPages(fetchLatest));
  return useShownPages(pages);
}

/** Like `usePages`, for a screen that changes between several lists. */
export function useShownPages<Item extends {id: string}>(pages: Pages<Item>) {
  const fetchMore = useCallback(() => startDetached(pages.loadMore(), 'Loading a list'), [pages]);
  useEffect(fetchMore, [fetchMore]);
  return {...pages.state.useValue(), fetchMore};
}
