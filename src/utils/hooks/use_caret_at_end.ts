import type {RefObject} from 'react';
import type {TextInput} from 'react-native';

import {useDidMount} from './use_did_mount';

/** In a browser, the field is an element of the page. */
type Field = TextInput & Partial<Pick<HTMLTextAreaElement, 'setSelectionRange' | 'value'>>;

type Props = {autoFocus?: boolean; multiline?: boolean};

/** For a field that has the focus from the start. Browsers put the caret before a text of several lines. */
export function useCaretAtEnd(field: RefObject<Field | null>, {autoFocus, multiline}: Props): void {
  useDidMount(() => {
    // A browser's field for an email address throws when somebody asks for its caret.
    if (autoFocus && multiline) {
      // By now it can hold letters that were typed while its page opened.
      const end = field.current?.value?.length ?? 0;
      field.current?.setSelectionRange?.(end, end);
    }
  });
}
