import {useRef, useState} from 'react';

import {device} from '@/platform/device';

import type {SearchRef} from './search_bar';

/** For a list from which several people are picked: after each pick, the next name can be typed at once. */
export function useNameSearch() {
  const ref = useRef<SearchRef>(null);
  const [term, setTerm] = useState('');
  const clear = () => setTerm('');

  function findNext() {
    // Without a mouse, a keyboard would come up and cover the list.
    if (term && device.hasMouse()) {
      ref.current?.focus();
    }
    clear();
  }

  return {term, findNext, field: {ref, value: term, onChangeText: setTerm, onCancel: clear}};
}
