import {useImperativeHandle, useLayoutEffect, useRef} from 'react';
import {findNodeHandle, TextInput, View} from 'react-native';

import {emptyFunction} from '@/utils/functions';
import {retypeMarkedText} from '@/utils/marked_text';

import type {ComposerInputDriver, ComposerInputProps} from '.';
import {fieldProps} from './field_props';

export const driver: ComposerInputDriver = {
  ComposerInput,
  KeepFocus: View,
  LIST_ROLE: 'list',
  useListKeys() {},
  catchTyping() {},
  // The user has to open the keyboard first.
  holdTyping: () => emptyFunction,
  refuseTyping: () => emptyFunction,
};

const CHANGES_WITHIN_MS = 1000;

function ComposerInput({ref, ...props}: ComposerInputProps) {
  const field = useRef<TextInput>(null);
  const take = useLateLetters(props);

  useImperativeHandle(
    ref,
    () => ({
      focus: () => field.current?.focus(),
      blur: () => field.current?.blur(),
      setSelection(start, end) {
        requestAnimationFrame(() => field.current?.setSelection(start, end));
      },
      viewId: () => findNodeHandle(field.current) ?? undefined,
    }),
    [],
  );

  return (
    <TextInput
      {...fieldProps(props)}
      ref={field}
      onChangeText={take}
      onSelectionChange={(event) => props.onSelectionChange(event.nativeEvent.selection.end)}
      contextMenuHidden={!props.allowCopyPaste}
      disableFullscreenUI
      submitBehavior='newline'
      underlineColorAndroid='transparent'
    />
  );
}

/**
 * On a busy phone the field shows its old text for a moment after the app has changed it, as by sending. What is typed there
 * comes with the old text, which must not come back.
 */
function useLateLetters({value, onChangeText}: ComposerInputProps) {
  const current = useRef(value);
  const old = useRef({text: '', until: 0});
  useLayoutEffect(() => {
    if (value !== current.current) {
      old.current = {text: current.current, until: Date.now() + CHANGES_WITHIN_MS};
      current.current = value;
    }
  }, [value]);

  return (typed: string) => {
    const now = current.current;
    const {text, until} = old.current;
    const continues = (shown: string) => typed !== shown && typed.startsWith(shown);
    // Of two texts that it continues, the longer one was shown.
    const isLate = Date.now() < until && continues(text) && !(continues(now) && now.length > text.length);
    old.current = {text: typed, until: isLate ? until : 0};
    current.current = isLate ? retypeMarkedText({text: now, picks: []}, text, typed, typed.length).text : typed;
    onChangeText(current.current);
  };
}
