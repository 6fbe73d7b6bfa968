import {useRef} from 'react';

import {noteStay} from '@/managers/choice';
import {hasSelectedText} from '@/platform/clipboard';
import {useLatestTimer} from '@/utils/hooks/use_latest_timer';

const DOUBLE_CLICK_MS = 220;

/** Tells presses on a row from clicks that select text, drop a selection or open the browser's menu to copy it. */
export function useTextSelecting() {
  const hadSelection = useRef(false);
  const timer = useLatestTimer();
  return {
    onPointerDown: () => {
      timer.cancel();
      hadSelection.current = hasSelectedText();
    },
    hadSelection: () => hadSelection.current,
    unlessSelecting(press: object, run: () => unknown) {
      // Keys and screen readers press without a click, or with one that has no detail.
      if (!('detail' in press && press.detail)) {
        run();
        return;
      }
      // Asked at once, too: whoever types right after a double click drops the selection.
      if (!hadSelection.current && !hasSelectedText()) {
        const isStillHere = noteStay();
        timer.start(DOUBLE_CLICK_MS, () => !hasSelectedText() && isStillHere() && run());
      }
    },
  };
}
