import {useRef, useState} from 'react';

import {fetchCustomEmojis} from '@/actions/remote/custom_emoji';
import {EMOJIS_PER_PAGE} from '@/constants/emoji';
import {useServerUrl} from '@/database/server_context';
import {useOneAtATime} from '@/utils/hooks/use_one_at_a_time';

/**
 * Loads the server's own emoji page by page, starting after as many as are stored. The stored ones may have come one by
 * one, with messages, and need not be the first. Therefore the pages that were skipped are loaded last.
 */
export function useCustomEmojiPages(storedCount: number) {
  const serverUrl = useServerUrl();
  const [firstPage] = useState(Math.ceil(storedCount / EMOJIS_PER_PAGE));
  const next = useRef({page: firstPage, until: Infinity});

  async function fetchNext() {
    const cursor = next.current;
    while (cursor.page < cursor.until) {
      const result = await fetchCustomEmojis(serverUrl, cursor.page, EMOJIS_PER_PAGE);
      if ('error' in result) {
        return;
      }
      cursor.page++;
      if (cursor.until === Infinity) {
        if (result.data.length > 0) {
          return;
        }
        Object.assign(cursor, {page: 0, until: firstPage});
      }
    }
  }

  const [loadMore, isLoading] = useOneAtATime(fetchNext);
  return {isLoading, loadMore};
}
