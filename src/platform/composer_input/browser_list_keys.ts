import {useEffect, useEffectEvent} from 'react';

import type {ListControl, ListKey} from '.';
import {isComposing, isField} from '../browser_field';

const KEYS: Record<string, ListKey | undefined> = {
  ArrowDown: 'down',
  ArrowUp: 'up',
  Enter: 'enter',
  Escape: 'escape',
  Tab: 'tab',
};

export function useListKeys(list: ListControl | undefined): void {
  useFieldAttribute('aria-controls', list?.listId);
  useFieldAttribute('aria-activedescendant', list?.activeId);

  const takeKey = useEffectEvent((event: KeyboardEvent) => {
    const key = KEYS[event.key];
    const isPlain = !(event.shiftKey || event.ctrlKey || event.altKey || event.metaKey || isComposing(event));
    if (key && isPlain && isField(event.target) && list?.onKey(key)) {
      event.preventDefault();
      event.stopPropagation();
    }
  });

  // Captured, so that the key comes here before the field sends on Enter or the screen closes on Escape.
  useEffect(() => {
    const listening = new AbortController();
    window.addEventListener('keydown', (event) => takeKey(event), {capture: true, signal: listening.signal});
    return () => listening.abort();
  }, []);
}

function useFieldAttribute(name: string, value: string | undefined) {
  useEffect(() => {
    let field: Element | undefined;
    const listening = new AbortController();
    function tellField() {
      const focused = document.activeElement;
      if (value && isField(focused)) {
        field?.removeAttribute(name);
        field = focused;
        field.setAttribute(name, value);
      }
    }
    tellField();
    // The focus can come back from a button after the list has changed.
    document.addEventListener('focusin', tellField, {signal: listening.signal});
    return () => {
      listening.abort();
      field?.removeAttribute(name);
    };
  }, [name, value]);
}
