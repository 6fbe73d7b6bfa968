import {useImperativeHandle, useRef} from 'react';
import {findNodeHandle, TextInput, View} from 'react-native';

import {emptyFunction} from '@/utils/functions';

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

function ComposerInput({ref, ...props}: ComposerInputProps) {
  const field = useRef<TextInput>(null);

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
      onChangeText={props.onChangeText}
      onSelectionChange={(event) => props.onSelectionChange(event.nativeEvent.selection.end)}
      contextMenuHidden={!props.allowCopyPaste}
      disableFullscreenUI
      submitBehavior='newline'
      underlineColorAndroid='transparent'
    />
  );
}
