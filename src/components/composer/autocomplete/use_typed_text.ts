import {useState} from 'react';

import type {MentionPick} from '@/types/draft';
import {isNameCharacter} from '@/utils/characters';

export type Field = {
  value: string;
  cursorPosition: number;
  updateValue: (value: string) => void;
  /** The people whom the text names. Such a name is complete until the user changes it. */
  picks?: readonly MentionPick[];
  isSearch?: boolean;
};

export type TypedText = ReturnType<typeof useTypedText>;

/**
 * A field's text as the lists of suggestions see it. Names can hold spaces, so the text alone does not tell where a
 * mention ends. Therefore the text before the cursor counts as complete after each choice or dismissal, until the user
 * changes it.
 */
export function useTypedText({value, cursorPosition, updateValue, picks = [], isSearch}: Field) {
  // When the field takes the focus, a word before a space is complete. In a search it is not: "from: " awaits a name.
  const before = value.slice(0, cursorPosition);
  const [settled, setSettled] = useState({text: !isSearch && /\s$/.test(before) ? before : '', isDismissed: false});
  if (!value.startsWith(settled.text)) {
    setSettled({text: '', isDismissed: false});
  }

  const start = Math.max(settled.text.length, endOfPicked(before, picks));
  const replaced = (pattern: RegExp, insert: string) =>
    value.slice(0, start) + replaceBeforeCursor(value.slice(start), cursorPosition - start, pattern, insert);

  return {
    value,
    /** The text from the settled part up to the cursor. */
    open: value.slice(start, cursorPosition),
    /** The whole text, if it is a command that wants suggestions. */
    command: value.startsWith('/') && !settled.isDismissed ? value : undefined,
    /** Replaces what `pattern` matches before the cursor, and returns where the word begins. */
    complete(pattern: RegExp, word: string): number {
      const text = replaced(pattern, `${word} `);
      const end = text.length - value.slice(cursorPosition).length;
      setSettled({text: text.slice(0, end), isDismissed: false});
      updateValue(text);
      return end - word.length - 1;
    },
    replaceAll: updateValue,
    dismiss: () => setSettled({text: value.slice(0, cursorPosition), isDismissed: true}),
  };
}

/** Where the last picked name ends. A name that was changed, as from "@Anna Le" to "@Anna Lee", does not count. */
function endOfPicked(text: string, picks: readonly MentionPick[]): number {
  const ends = picks
    .map(({name, start = text.length}) => start + 1 + name.length)
    .filter((end) => end <= text.length && !isNameCharacter(text.charAt(end)));
  return Math.max(0, ...ends);
}

/** Inserts literally, also a "$", and keeps what follows the cursor. */
function replaceBeforeCursor(text: string, cursor: number, pattern: RegExp, insert: string): string {
  return text.slice(0, cursor).replace(pattern, () => insert) + text.slice(cursor);
}
