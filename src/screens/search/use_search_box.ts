import {useEffect, useEffectEvent, useRef, useState} from 'react';

import type {SearchRef} from '@/components/search/search_bar';
import {Screens} from '@/constants/screens';
import {useIsOpen} from '@/managers/navigation/store';
import {device} from '@/platform/device';
import {useLatestTimer} from '@/utils/hooks/use_latest_timer';

import type {SearchOption} from './initial';
import {withModifier} from './terms';

/** The field must have taken the new text before its caret can be set. */
const CARET_DELAY_MS = 50;

export function useSearchBox(isShown: boolean, hasResults: boolean) {
  const ref = useRef<SearchRef>(null);
  const timer = useLatestTimer();
  const [text, setText] = useState('');
  const [isFocused, setIsFocused] = useState(false);
  const isTabOpen = useIsOpen(Screens.SEARCH);
  const awaitsTerm = isShown && !hasResults;

  useEffect(() => {
    if (awaitsTerm && device.hasMouse()) {
      ref.current?.focus();
    }
  }, [awaitsTerm]);

  /** Lets somebody who comes back to earlier results type the next search at once. */
  const offerNextSearch = useEffectEvent(() => {
    if (hasResults && device.hasMouse()) {
      ref.current?.focus();
      ref.current?.setCaretPosition({start: 0, end: text.length});
    }
  });
  useEffect(() => {
    if (isTabOpen) {
      offerNextSearch();
    }
  }, [isTabOpen]);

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
