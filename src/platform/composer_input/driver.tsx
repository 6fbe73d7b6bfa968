import {useImperativeHandle, useLayoutEffect, useRef} from 'react';
import {findNodeHandle, TextInput, View} from 'react-native';

import {emptyFunction} from '@/utils/functions';
import {countChanged, retypeMarkedText} from '@/utils/marked_text';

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
  const field = useRef({text: value, old: '', until: 0});
  useLayoutEffect(() => {
    const {text} = field.current;
    if (value !== text) {
      field.current = {text: value, old: text, until: Date.now() + CHANGES_WITHIN_MS};
    }
  }, [value]);

  return (typed: string) => {
    const {old, until} = field.current;
    const added = typed.startsWith(old) ? typed.length - old.length : 0;
    // Of both texts, the one from which less has changed was shown.
    const isLate = Date.now() < until && added > 0 && added < countChanged(value, typed);
    field.current = {text: typed, old: '', until: 0};
    onChangeText(isLate ? retypeMarkedText({text: value, picks: []}, old, typed, typed.length).text : typed);
  };
}
