import {useRef, useState} from 'react';

import {useDidMount} from './use_did_mount';
import {useOneAtATime} from './use_one_at_a_time';

/**
 * Fetches the first page at once and one more with each `fetchMore`. Pages count from 0; an empty one is the last,
 * and one that did not come is asked for again.
 */
export function usePages<Item>(fetchPage: (page: number) => Promise<Item[] | undefined>) {
  const [items, setItems] = useState<Item[]>([]);
  const [hasFailed, setHasFailed] = useState(false);
  const next = useRef({page: 0, exists: true});
  const [load, isLoading] = useOneAtATime(async () => {
    const page = await fetchPage(next.current.page);
    setHasFailed(!page);
    if (!page) {
      return;
    }
    next.current = {page: next.current.page + 1, exists: page.length > 0};
    setItems((earlier) => [...earlier, ...page]);
  });
  useDidMount(load);
  return {items, isLoading, hasFailed, fetchMore: () => next.current.exists && load()};
}
