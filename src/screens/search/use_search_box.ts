import {useEffect, useRef, useState} from 'react';

import type {SearchRef} from '@/components/search/search_bar';
import {device} from '@/platform/device';
import {useLatestTimer} from '@/utils/hooks/use_latest_timer';

import type {SearchOption} from './initial';
import {withModifier} from './terms';

/** The field must have taken the new text before its caret can be set. */
const CARET_DELAY_MS = 50;

export function useSearchBox(awaitsTerm: boolean) {
  const ref = useRef<SearchRef>(null);
  const timer = useLatestTimer();
  const [text, setText] = useState('');
  const [isFocused, setIsFocused] = useState(false);

  useEffect(() => {
    if (awaitsTerm && device.hasMouse()) {
      ref.current?.focus();
    }
  }, [awaitsTerm]);

  function insert({term, cursorPosition}: SearchOption) {
    const newText = withModifier(text, term);
    setText(newText);
    ref.current?.focus();
    if (cursorPosition) {
      const caret = newText.length + cursorPosition;
      timer.start(CARET_DELAY_MS, () => ref.current?.setCaretPosition({start: caret, end: caret}));
    }
  }

  /** Shows the text, and ends the typing. */
  function settle(newText: string) {
    setText(newText);
    ref.current?.blur();
  }

  const field = {
    ref,
    value: text,
    onChangeText: setText,
    onFocus: () => setIsFocused(true),
    onBlur: () => setIsFocused(false),
  };
  return {text, isFocused, field, insert, settle};
}
