import {useEffect, useRef} from 'react';
import {filter, merge, Subscription, take, timer} from 'rxjs';

import {noteStay} from '@/managers/choice';
import {hasSelectedText} from '@/platform/clipboard';
import {handsMove$, wroteLast} from '@/utils/hands';

const DOUBLE_CLICK_MS = 220;

/** Tells presses on a row from clicks that select text, drop a selection or open the browser's menu to copy it. */
export function useTextSelecting() {
  const hadSelection = useRef(false);
  const opening = useRef(Subscription.EMPTY);
  useEffect(() => () => opening.current.unsubscribe(), []);
  return {
    onPointerDown: () => {
      opening.current.unsubscribe();
      hadSelection.current = hasSelectedText();
    },
    hadSelection: () => hadSelection.current,
    unlessSelecting(press: object, run: () => unknown) {
      // Keys and screen readers press without a click, or with one that has no detail.
      if (!('detail' in press && press.detail)) {
        run();
        return;
      }
      // The selection is also checked at once, because typing right after a double click drops it.
      if (!hadSelection.current && !hasSelectedText()) {
        const isStillHere = noteStay();
        // A letter ends the wait for a second click, because it is meant for what opens.
        const isSingle$ = merge(timer(DOUBLE_CLICK_MS), handsMove$.pipe(filter(wroteLast))).pipe(take(1));
        opening.current = isSingle$.subscribe(() => !hasSelectedText() && isStillHere() && run());
      }
    },
  };
}
