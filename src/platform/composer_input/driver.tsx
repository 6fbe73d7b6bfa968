import {type RefObject, useEffect, useEffectEvent, useImperativeHandle, useLayoutEffect, useRef} from 'react';
import {findNodeHandle, TextInput, type TextInputProps, View} from 'react-native';

import {startDetached} from '@/utils/detached';
import {emptyFunction} from '@/utils/functions';
import {countChanged, retypeMarkedText} from '@/utils/marked_text';
import {untilItSucceeds} from '@/utils/promises';

import type {ComposerInputDriver, ComposerInputProps} from '.';
import {deviceBridge} from '../device_bridge';
import type {PickedFile} from '../pickers';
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
/** Android mounts a view some frames after it was drawn here. Until then, it finds no view with that tag. */
const MOUNTING_MS = 100;

function ComposerInput({ref, ...props}: ComposerInputProps) {
  const field = useRef<TextInput>(null);
  const take = useLateLetters(props);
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
      onChangeText={take}
      {...useCursor(field, props)}
      contextMenuHidden={!props.allowCopyPaste}
      disableFullscreenUI
      submitBehavior='newline'
      underlineColorAndroid='transparent'
    />
  );
}

/** React Native tells neither of files nor of Enter in a field of several lines. */
function useNativeEvents(input: RefObject<TextInput | null>, {onPasteFiles, onCtrlEnter}: ComposerInputProps) {
  const takeFiles = useEffectEvent((files: PickedFile[]) => onPasteFiles({failed: false, files}));
  const sendsByEnter = !onCtrlEnter;
  useEffect(() => {
    const tag = findNodeHandle(input.current) ?? 0;
    let isDrawn = true;
    const watch = async () => isDrawn && deviceBridge?.watchField(tag, sendsByEnter);
    startDetached(untilItSucceeds(watch, MOUNTING_MS), 'Watching the composer');
    const subscription = deviceBridge?.addListener(
      'onFilesPasted',
      (event) => event.tag === tag && takeFiles(event.files),
    );
    return () => {
      isDrawn = false;
      subscription?.remove();
    };
  }, [input, sendsByEnter]);
}

/**
 * When the app changes the text, Android leaves the cursor at the same share of it: after a name was put into the middle, it
 * would stand in that name. So it keeps its distance from the end.
 */
function useCursor(
  input: RefObject<TextInput | null>,
  {value, onSelectionChange}: ComposerInputProps,
): Pick<TextInputProps, 'onChange' | 'onSelectionChange'> {
  const known = useRef({text: value, fromEnd: 0});
  useLayoutEffect(() => {
    const {text, fromEnd} = known.current;
    if (value !== text) {
      const place = Math.max(0, value.length - fromEnd);
      // Android tells where the cursor is only while the field has the focus.
      known.current = {text: value, fromEnd: value.length - place};
      input.current?.setSelection(place, place);
    }
  }, [input, value]);

  return {
    onChange({nativeEvent: {text}}) {
      known.current.text = text;
    },
    onSelectionChange({nativeEvent: {selection}}) {
      known.current.fromEnd = known.current.text.length - selection.end;
      onSelectionChange(selection.end);
    },
  };
}

/**
 * On a busy phone the field shows its old text for a moment after the app has changed it, as by sending. What is typed there
 * comes with the old text, which must not come back.
 */
function useLateLetters({value, onChangeText}: ComposerInputProps) {
  /** The app's text, after those that the field may still show until then. */
  const field = useRef({texts: [value], until: 0});
  useLayoutEffect(() => {
    const {texts, until} = field.current;
    const latest = texts.slice(-1);
    if (value !== latest[0]) {
      field.current = {
        texts: [...(Date.now() < until ? texts : latest), value],
        until: Date.now() + CHANGES_WITHIN_MS,
      };
    }
  }, [value]);

  return (typed: string) => {
    const {texts, until} = field.current;
    const [shown = typed] = texts.filter((text) => typed.startsWith(text)).sort((a, b) => b.length - a.length);
    const added = typed.length - shown.length;
    // Of both texts, the one from which less has changed was shown.
    const isLate = Date.now() < until && added > 0 && added < countChanged(value, typed);
    field.current = {texts: [typed], until: 0};
    onChangeText(isLate ? retypeMarkedText({text: value, picks: []}, shown, typed, typed.length).text : typed);
  };
}
