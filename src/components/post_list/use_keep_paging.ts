import {useEffect, useRef} from 'react';

import {useLatestCallback} from '@/utils/hooks/use_latest_callback';

/**
 * Asks for further pages while the oldest row stays in view. The list reports its end only once, and a page may add no
 * row, for example if all its posts are hidden. Returns the function that the list calls with the rows in view.
 */
export function useKeepPaging(rows: readonly unknown[], onEndReached: (() => void) | undefined) {
  const rowsSeen = useRef(0);
  const canAsk = onEndReached !== undefined;
  const askIfAtEnd = useLatestCallback(() => rowsSeen.current === rows.length && onEndReached?.());

  useEffect(() => {
    askIfAtEnd();
  }, [rows, canAsk, askIfAtEnd]);

  return (viewable: readonly {index: number}[]) => {
    rowsSeen.current = (viewable.at(-1)?.index ?? -1) + 1;
    askIfAtEnd();
  };
}
