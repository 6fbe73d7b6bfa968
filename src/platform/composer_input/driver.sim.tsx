import {useImperativeHandle} from 'react';
import {TextInput, View} from 'react-native';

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

/** Typing leaves the caret at the end. A test pastes with `fireEvent(field, 'pasteFiles', {failed, files})`. */
function ComposerInput({ref, ...props}: ComposerInputProps) {
  useImperativeHandle(ref, () => ({
    focus: props.onFocus,
    blur: props.onBlur,
    setSelection: (_start, end) => props.onSelectionChange(end),
    viewId: () => undefined,
  }));

  return (
    <TextInput
      {...fieldProps(props)}
      onChangeText={(text) => {
        props.onChangeText(text);
        props.onSelectionChange(text.length);
      }}
      onSelectionChange={(event) => props.onSelectionChange(event.nativeEvent.selection.end)}
    />
  );
}
