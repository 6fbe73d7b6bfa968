/*
 * Turns bare scroll events into drag start, scroll, drag end and rest. Input listeners note when
 * the user last acted, `move` compares that time with each new offset, and a timer that every move
 * restarts calls `rest`. All of them share one ref, so the state outlives renders.
 */
import {useEffect, useRef} from 'react';

import type {ListScroll, ListScrollHandlers} from '..';
import {demandWorklets} from '../../worklets';
import {onScrollInput} from './scroll_input';

const REST_MS = 100;
const INPUT_LASTS_MS = 300;

type Scrolling = {offset: number; inputAt: number; isDragging: boolean; rest?: ReturnType<typeof setTimeout>};

/** A browser sends no drag and no momentum events: a scroll that follows the user's input is a drag until it rests. */
export function useListScroll({onScroll, onDragStart, onDragEnd, onRest}: ListScrollHandlers): ListScroll {
  demandWorklets('useListScroll', {onScroll, onDragStart, onDragEnd});
  const scrolling = useRef<Scrolling>({offset: 0, inputAt: 0, isDragging: false});

  useEffect(() => {
    const state = scrolling.current;
    const listening = new AbortController();
    onScrollInput(document, () => (state.inputAt = Date.now()), listening.signal);
    return () => {
      listening.abort();
      clearTimeout(state.rest);
    };
  }, []);

  function move(offset: number) {
    const state = scrolling.current;
    // The toolkit repeats the last event of each scroll.
    if (offset === state.offset) {
      return;
    }
    state.offset = offset;
    // Only the start needs recent input: a drag that glides on for longer than 300 ms remains one.
    if (!state.isDragging && Date.now() - state.inputAt < INPUT_LASTS_MS) {
      state.isDragging = true;
      onDragStart?.();
    }
    onScroll?.(offset, state.isDragging);
    clearTimeout(state.rest);
    state.rest = setTimeout(rest, REST_MS);
  }

  function rest() {
    const state = scrolling.current;
    if (state.isDragging) {
      state.isDragging = false;
      // Forgets the input, or a script's scroll soon after the rest could still fall within its
      // 300 ms and start another drag.
      state.inputAt = 0;
      onDragEnd?.();
    }
    onRest?.(state.offset);
  }

  return {onScroll: (event) => move(event.nativeEvent.contentOffset.y), scrollEventThrottle: 1};
}
