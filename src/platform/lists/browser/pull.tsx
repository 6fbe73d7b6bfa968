/*
 * Compares where a touch began and ended, and reports a pull only if the scroller already stood at
 * its end when the touch began. The scroller must be the first child element.
 */
import {useRef, type ReactNode, type TouchEvent} from 'react';

const PULL_DISTANCE = 96;

type Props = {direction: 'down' | 'up'; onPull: () => void; children?: ReactNode};

/** Around a scrolling element: tells when a finger has pulled it beyond its end, and lets go. */
export function Pull({direction, onPull, children}: Props) {
  const startY = useRef<number>(undefined);

  function begin({currentTarget: {firstElementChild: scroller}, touches}: TouchEvent) {
    // Scroll positions can be fractional, so less than 2 points of room counts as the end.
    startY.current = scroller && roomToScroll(scroller, direction) < 2 ? touches[0].clientY : undefined;
  }

  function end({changedTouches}: TouchEvent) {
    const {clientY} = changedTouches[0];
    // Without a start the distance is 0, which never passes. Upwards, 500 to 400 gives 100 and
    // fires.
    const moved = clientY - (startY.current ?? clientY);
    if ((direction === 'down' ? moved : -moved) > PULL_DISTANCE) {
      onPull();
    }
  }

  return (
    <div style={{display: 'contents'}} onTouchStart={begin} onTouchEnd={end}>
      {children}
    </div>
  );
}

function roomToScroll({scrollHeight, clientHeight, scrollTop}: Element, direction: Props['direction']) {
  return direction === 'down' ? scrollTop : scrollHeight - clientHeight - scrollTop;
}
