import {useEffect, useRef} from 'react';

import {useLatestCallback} from '@/utils/hooks/use_latest_callback';

/**
 * A page can add no row, as when all its posts are hidden, and the list then never reports its end again.
 * This asks on while the oldest row stays in view. It gives what the list calls with the rows in view.
 */
export function usePageOn(rows: readonly unknown[], onEndReached: (() => void) | undefined) {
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
