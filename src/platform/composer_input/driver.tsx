import {type RefObject, useEffect, useEffectEvent, useImperativeHandle, useLayoutEffect, useRef} from 'react';
import {findNodeHandle, TextInput, type TextInputProps, View} from 'react-native';

import {startDetached} from '@/utils/detached';
import {emptyFunction} from '@/utils/functions';
import {untilItSucceeds} from '@/utils/promises';

import type {ComposerInputDriver, ComposerInputProps} from '.';
import {deviceBridge} from '../device_bridge';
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

/** Android mounts a view some frames after it was drawn here. Until then, it finds no view with that tag. */
const MOUNTING_MS = 100;

function ComposerInput({ref, ...props}: ComposerInputProps) {
  const field = useRef<TextInput>(null);
  useNativeEvents(field, props);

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
      {...useFieldText(field, props)}
      contextMenuHidden={!props.allowCopyPaste}
      disableFullscreenUI
      submitBehavior='newline'
      underlineColorAndroid='transparent'
    />
  );
}

/** React Native tells neither of files nor of Enter in a field of several lines. */
function useNativeEvents(input: RefObject<TextInput | null>, props: ComposerInputProps) {
  const sendsByEnter = !props.onCtrlEnter;
  // Hands the files on at once: an Enter may follow, and must not send the message without them.
  const takeFiles = useEffectEvent((addresses: string[]) => {
    if (props.allowCopyPaste) {
      const files = addresses.map((uri) => ({uri, fileName: deviceBridge?.nameOf(uri)}));
      props.onPasteFiles({failed: false, files});
    }
  });
  useEffect(() => {
    const tag = findNodeHandle(input.current) ?? 0;
    let isDrawn = true;
    const watch = async () => isDrawn && deviceBridge?.watchField(tag, sendsByEnter);
    startDetached(untilItSucceeds(watch, MOUNTING_MS), 'Watching the composer');
    const subscription = deviceBridge?.addListener('onFilesPasted', (event) => {
      if (event.tag === tag) {
        takeFiles(event.addresses);
      }
    });
    return () => {
      isDrawn = false;
      subscription?.remove();
    };
  }, [input, sendsByEnter]);
}

/** `cursor` is the end of what is selected. */
type FieldText = {text: string; cursor: number};

/**
 * Keeps the app's text and the field's the same. On a busy phone people type on in a text that the app has already
 * changed, as by sending it. Android then drops the app's change, and reports the next letter with the old text. So
 * that letter is typed once more here, at the cursor of the app's text. This cursor keeps its distance from the end.
 * Android would keep its share of the text instead, and so put it into the middle of a name that was just inserted.
 */
function useFieldText(
  input: RefObject<TextInput | null>,
  {value, onChangeText, onSelectionChange}: ComposerInputProps,
): Pick<TextInputProps, 'onChange' | 'onSelectionChange'> {
  /** The texts that the field may still show. The last one is the app's. */
  const texts = useRef<FieldText[]>([{text: value, cursor: value.length}]);
  const latestOf = (all: FieldText[]) => all[all.length - 1];

  useLayoutEffect(() => {
    const {text, cursor} = latestOf(texts.current);
    if (value !== text) {
      texts.current.push({text: value, cursor: Math.max(0, value.length - text.length + cursor)});
    }
    if (texts.current.length > 1) {
      const latest = latestOf(texts.current);
      input.current?.setSelection(latest.cursor, latest.cursor);
      // Without the focus, the field does not tell of its cursor, and nobody types.
      texts.current = input.current?.isFocused() ? texts.current : [latest];
    }
  }, [input, value]);

  return {
    onChange({nativeEvent}) {
      // The event's type lacks the selection.
      const {text, selection} = nativeEvent as typeof nativeEvent & {selection: {end: number}};
      const typed = {text, cursor: selection.end};
      const latest = latestOf(texts.current);
      // The field has shown the text from which the least has changed.
      const [edit] = texts.current
        .flatMap((shown) => findEdit(shown, typed) ?? [])
        .sort((one, other) => one.removed + one.added.length - other.removed - other.added.length);
      texts.current = [typed];
      if (edit && edit.shown !== latest) {
        const before = latest.text.slice(0, Math.max(0, latest.cursor - edit.removed)) + edit.added;
        texts.current.push({text: before + latest.text.slice(latest.cursor), cursor: before.length});
      }
      onChangeText(latestOf(texts.current).text);
    },
    onSelectionChange({nativeEvent: {selection}}) {
      const [shown] = texts.current;
      const taken = texts.current.findIndex(({cursor}) => cursor === selection.end);
      if (taken < 0) {
        // The user has moved the cursor.
        const {cursor} = shown;
        texts.current.filter((each) => each.cursor === cursor).forEach((each) => (each.cursor = selection.end));
      }
      // The cursor's place tells which text the field has taken.
      texts.current.splice(0, taken);
      onSelectionChange(latestOf(texts.current).cursor);
    },
  };
}

/** What has changed before the cursor, or `undefined` if something has changed behind it, too. */
function findEdit(shown: FieldText, typed: FieldText) {
  const tail = typed.text.slice(typed.cursor);
  if (!shown.text.endsWith(tail)) {
    return undefined;
  }
  const end = shown.text.length - tail.length;
  let from = 0;
  while (from < Math.min(end, typed.cursor) && shown.text[from] === typed.text[from]) {
    from++;
  }
  return {shown, removed: end - from, added: typed.text.slice(from, typed.cursor)};
}
