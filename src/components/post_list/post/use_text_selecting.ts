import {useRef} from 'react';

import {hasSelectedText} from '@/platform/clipboard';
import {useLatestTimer} from '@/utils/hooks/use_latest_timer';

const DOUBLE_CLICK_MS = 220;

/** A mouse also clicks to select a word, to let a selection go, and for the browser's Copy. None of that is for the row. */
export function useTextSelecting() {
  const hadSelection = useRef(false);
  const timer = useLatestTimer();
  return {
    onPointerDown: () => {
      timer.cancel();
      hadSelection.current = hasSelectedText();
    },
    hadSelection: () => hadSelection.current,
    unlessSelecting(run: () => unknown) {
      if (!hadSelection.current) {
        timer.start(DOUBLE_CLICK_MS, () => hasSelectedText() || run());
      }
    },
  };
}
