import type {RefObject} from 'react';
import type {TextInput} from 'react-native';

import {useDidMount} from './use_did_mount';

/** In a browser, the field is an element of the page. */
type Field = TextInput & {setSelectionRange?: (start: number, end: number) => void};

/** For a field that has the focus from the start. Browsers put the caret before a text of several lines. */
export function useCaretAtEnd(field: RefObject<Field | null>, {value = '', autoFocus = false}): void {
  useDidMount(() => {
    if (autoFocus) {
      field.current?.setSelectionRange?.(value.length, value.length);
    }
  });
}
