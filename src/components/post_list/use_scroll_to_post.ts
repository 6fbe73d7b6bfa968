import {useEffect, useRef} from 'react';

import type {ListMover} from '@/platform/lists';
import type {PostListItem} from '@/utils/post_rows';

import {keyExtractor} from './use_post_rows';

const FIRST_ROWS_MS = 500;

/**
 * Brings the post for which the list was opened to the middle of the view, and once more after others have joined it.
 */
export function useScrollToPost(
  list: ListMover,
  rows: readonly PostListItem[],
  postCount: number,
  postId: string | undefined,
) {
  const lastCount = useRef(0);

  useEffect(() => {
    if (!postId || lastCount.current === postCount) {
      return undefined;
    }
    const timer = setTimeout(() => {
      lastCount.current = postCount;
      const index = rows.findIndex((row) => keyExtractor(row) === postId);
      if (index >= 0) {
        list.scrollToIndex({index, animated: true, viewPosition: 0.5, viewOffset: 0});
      }
    }, FIRST_ROWS_MS);
    return () => clearTimeout(timer);
  }, [list, rows, postCount, postId]);
}
