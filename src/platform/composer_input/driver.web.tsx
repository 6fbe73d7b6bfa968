import {
  type MouseEvent,
  type RefObject,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
} from 'react';
import {TextInput, View, type Role} from 'react-native';

import {isTyping} from '@/utils/hands';

import type {ComposerInputDriver, ComposerInputProps, KeepFocusProps} from '.';
import {isComposing, isForeign, pastedFiles, takesLetters} from '../browser_field';
import {device} from '../device';
import {fromBrowserFile} from '../pickers/browser_file';
import {catchTyping, holdTyping, refuseTyping} from './browser_early_letters';
import {useListKeys} from './browser_list_keys';
import {noteComposer, openComposer} from './browser_open_composer';
import {fieldProps} from './field_props';

// The toolkit hands this role on to the page, but its types lack it.
const LIST_ROLE = 'listbox' as Role;

export const driver: ComposerInputDriver = {
  ComposerInput,
  KeepFocus,
  LIST_ROLE,
  useListKeys,
  catchTyping,
  holdTyping,
  refuseTyping,
};

/** In the browser the toolkit's text field is the element itself. */
type Field = TextInput & HTMLTextAreaElement;
type FieldRef = RefObject<Field | null>;

/** What is covered, and what does nothing, like "Send" after a message is scheduled: the focus is of no use there. */
const USELESS = '[aria-hidden="true"], [aria-disabled="true"]';
const COVER_GOES_WITHIN_MS = 100;
const NEW_TEXT_COMES_WITHIN_MS = 200;

function ComposerInput({ref, ...props}: ComposerInputProps) {
  const field = useRef<Field>(null);
  const caret = useCaret(field, props);
  useContentHeight(field, props.value);
  useFieldEvents(field, props);
  useWantedFocus(field, props.wantsFocus);
  useWhatGoesToThePage(field, props);

  useImperativeHandle(ref, () => ({
    focus: () => field.current?.focus(),
    blur: () => field.current?.blur(),
    setSelection: caret.select,
    viewId: () => undefined,
  }));

  return (
    <TextInput
      {...fieldProps(props)}
      ref={field}
      numberOfLines={1}
      onChangeText={(text) => {
        props.onChangeText(text);
        caret.report();
      }}
      onSelectionChange={caret.report}
    />
  );
}

/** When the text is changed from outside, the browser moves the caret to the end without any event. */
function useCaret(field: FieldRef, {value, onSelectionChange}: ComposerInputProps) {
  const known = useRef({text: value, fromEnd: 0});
  const requested = useRef({start: 0, end: 0, until: 0});

  function report() {
    if (field.current) {
      const {value: text, selectionEnd} = field.current;
      known.current = {text, fromEnd: text.length - selectionEnd};
      onSelectionChange(selectionEnd);
    }
  }

  function select(start: number, end: number) {
    field.current?.setSelectionRange(start, end);
    report();
    requested.current = {start, end, until: Date.now() + NEW_TEXT_COMES_WITHIN_MS};
  }

  const placeInNewText = useEffectEvent((text: string) => {
    const place = Math.max(0, text.length - known.current.fromEnd);
    const {start, end} = Date.now() < requested.current.until ? requested.current : {start: place, end: place};
    requested.current.until = 0;
    field.current?.setSelectionRange(start, end);
    report();
  });

  useLayoutEffect(() => {
    if (value !== known.current.text) {
      placeInNewText(value);
    }
  }, [value]);

  // Puts the caret at the end, where the user continues a restored draft.
  useLayoutEffect(() => {
    const end = known.current.text.length;
    field.current?.setSelectionRange(end, end);
  }, [field]);

  return {report, select};
}

function useWantedFocus(field: FieldRef, isWanted = false) {
  const hasAppeared = useRef(false);
  useEffect(() => {
    // On a touch screen the keyboard would cover the messages.
    if (!isWanted || !device.hasMouse()) {
      return undefined;
    }
    const timer = setTimeout(
      () => {
        const holder = document.activeElement;
        const isIdle = !holder || holder === document.body || holder.closest(USELESS);
        if (!isForeign(holder) && (isIdle || (!hasAppeared.current && !takesLetters(holder)))) {
          field.current?.focus({preventScroll: true});
        }
        hasAppeared.current = true;
      },
      hasAppeared.current ? COVER_GOES_WITHIN_MS : 0,
    );
    const element = field.current;
    return () => {
      clearTimeout(timer);
      // What is typed for the next screen must not land here.
      element?.blur();
    };
  }, [field, isWanted]);
}

function useWhatGoesToThePage(field: FieldRef, props: ComposerInputProps) {
  const {wantsFocus, placeId, editable, onPasteFiles} = props;
  const takeFiles = useEffectEvent((files: File[]) => {
    if (editable !== false) {
      handOnPasted(files, onPasteFiles);
    }
  });
  const sendEarly = useEffectEvent((message: string) => props.sendEarly?.(message));
  useEffect(
    () => (field.current ? noteComposer({field: field.current, takeFiles: (files) => takeFiles(files)}) : undefined),
    [field],
  );
  useEffect(() => {
    if (!wantsFocus || !field.current) {
      return undefined;
    }
    const wasTablet = device.isTablet();
    const close = openComposer({
      field: field.current,
      placeId,
      takeFiles: (files) => takeFiles(files),
      sendEarly: (message) => sendEarly(message),
    });
    return () => {
      close();
      // A window that becomes much wider or narrower lays its screens out anew, also in the middle of a word.
      if (isTyping() && device.isTablet() !== wasTablet) {
        catchTyping(placeId);
      }
    };
  }, [field, wantsFocus, placeId]);
}

/** Measures the height here, because the toolkit never reports that a field has shrunk. */
function useContentHeight(field: FieldRef, text: string) {
  useLayoutEffect(() => {
    const element = field.current;
    if (CSS.supports('field-sizing', 'content')) {
      element?.style.setProperty('field-sizing', 'content');
    } else if (element?.parentElement) {
      // The room keeps its height until the field is measured: a list that grew for a moment would lose its newest end.
      const around = element.parentElement;
      around.style.setProperty('height', `${around.offsetHeight}px`);
      element.style.setProperty('height', 'auto');
      element.style.setProperty('height', text ? `${element.scrollHeight}px` : 'auto');
      around.style.removeProperty('height');
    }
  }, [field, text]);
}

function useFieldEvents(field: FieldRef, props: ComposerInputProps) {
  const {allowCopyPaste, editable, onEnter, onCtrlEnter, onPasteFiles} = props;
  const takeEnter = useEffectEvent((event: KeyboardEvent) => {
    const breaksLine = onCtrlEnter && !event.ctrlKey && !event.metaKey;
    if (!breaksLine && isEnterCommand(event)) {
      event.preventDefault();
      // The Enter that opened the channel may still be down, and must not send its draft.
      if (!event.repeat) {
        (onCtrlEnter ?? onEnter)?.();
      }
    }
  });

  const protect = useEffectEvent((event: Event) => {
    if (!allowCopyPaste) {
      event.preventDefault();
    }
  });

  const takeFiles = useEffectEvent((event: ClipboardEvent) => {
    const pasted = pastedFiles(event);
    if (allowCopyPaste && editable !== false && pasted.length > 0) {
      // Text beside a picture is pasted as well. But a copied file also brings its name as text, which is left out.
      const lines = event.clipboardData?.getData('text/plain').split(/[\r\n]+/) ?? [];
      if (lines.every((line) => line === '' || pasted.some(({name}) => line.endsWith(name)))) {
        event.preventDefault();
      }
      handOnPasted(pasted, onPasteFiles);
    }
  });

  useEffect(() => {
    const listening = new AbortController();
    const options = {signal: listening.signal};
    field.current?.addEventListener('keydown', (event) => takeEnter(event), options);
    field.current?.addEventListener('paste', (event) => takeFiles(event), options);
    for (const name of ['copy', 'cut', 'paste', 'contextmenu', 'dragstart', 'drop']) {
      field.current?.addEventListener(name, (event) => protect(event), options);
    }
    return () => listening.abort();
  }, [field]);
}

/** Hands on pasted files, at once: an Enter may follow, and must not send the message without them. */
function handOnPasted(pasted: File[], onPasteFiles: ComposerInputProps['onPasteFiles']) {
  onPasteFiles({failed: false, files: pasted.map(fromBrowserFile)});
}

/** Excludes the Enter that ends a word in an input method, and a phone keyboard's, which has to break the line. */
function isEnterCommand(event: KeyboardEvent) {
  return event.key === 'Enter' && !event.shiftKey && !isComposing(event) && device.hasMouse();
}

function KeepFocus({children, style}: KeepFocusProps) {
  function keepFocus(event: MouseEvent<HTMLElement>) {
    if (!takesLetters(event.target)) {
      event.preventDefault();
      if (device.hasMouse()) {
        // The focus may have been on a message, but Enter has to send what a tool of the composer adds.
        event.currentTarget.querySelector('textarea')?.focus({preventScroll: true});
      }
    }
  }
  return (
    <div style={{display: 'contents'}} onMouseDownCapture={keepFocus}>
      <View style={style}>{children}</View>
    </div>
  );
}
