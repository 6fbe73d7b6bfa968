import {type SetStateAction, useEffect, useEffectEvent, useLayoutEffect, useMemo, useRef, useState} from 'react';

import type {DraftPlace} from '@/actions/local/draft_change';
import {changeText, type HeldText, holdText, moveTextToThread, releaseText, saveText} from '@/actions/local/draft_text';
import {DraftEditPostUploadManager} from '@/managers/draft_uploads';
import {appState} from '@/platform/app_state';
import type {MentionPick} from '@/types/draft';
import {startDetached} from '@/utils/detached';
import {useListener} from '@/utils/hooks/use_listener';
import {changeMarkedText, type MarkedText, retypeMarkedText} from '@/utils/marked_text';

import type {TextSetters} from './keyboard/state';

export type DraftText = TextSetters & {
  value: string;
  picks: readonly MentionPick[];
  cursorPosition: number;
  /** Notes who is meant by a name that the text already holds. */
  addPick: (pick: MentionPick) => void;
  replaceText: (text: MarkedText) => void;
};

/**
 * The text of the place, or `undefined` until it has been read. `place` may change only when a thread begins with the
 * first message of this composer, which then keeps its text.
 */
export function useHeldText(place: DraftPlace): HeldText | undefined {
  const [held, setHeld] = useState<HeldText>();
  const show = useEffectEvent((opened: HeldText) => {
    if (held && !held.place.rootId) {
      moveTextToThread(held, opened);
      DraftEditPostUploadManager.moveToThread(held.place, opened.place.rootId);
    }
    setHeld(opened);
  });
  useEffect(() => {
    let isOpen = true;
    const opened = holdText(place);
    startDetached(
      opened.loading.then(() => (isOpen ? show(opened) : releaseText(opened))),
      'Reading a draft',
    );
    return () => {
      isOpen = false;
    };
  }, [place]);
  useEffect(() => held && (() => startDetached(releaseText(held), 'Saving a draft')), [held]);
  return held;
}

/** Shows the text in a field, and takes over what is changed there. */
export function useDraftText(held: HeldText): DraftText {
  const {text: value, picks} = held.marked.useValue();
  const [cursorPosition, setCursorPosition] = useState(value.length);
  const field = useRef({shown: value, cursor: value.length});
  useLayoutEffect(() => {
    const {shown, cursor} = field.current;
    // When a text comes back or is sent, the field reports its new cursor late. Until then, the cursor keeps its
    // distance from the end.
    field.current = {shown: value, cursor: Math.max(0, cursor + value.length - shown.length)};
  });

  useListener(appState.onChange, (state) => state !== 'active' && startDetached(saveText(held), 'Saving a draft'));

  const setters = useMemo(
    () => ({
      updateValue(next: SetStateAction<string>) {
        const {shown, cursor} = field.current;
        if (typeof next === 'function') {
          changeText(held, (current) => changeMarkedText(current, next(current.text), cursor));
        } else {
          field.current.shown = next;
          changeText(held, (current) => retypeMarkedText(current, shown, next, cursor));
        }
      },
      updateCursorPosition(next: number) {
        field.current.cursor = next;
        setCursorPosition(next);
      },
      addPick: (pick: MentionPick) => changeText(held, ({text, picks: others}) => ({text, picks: [...others, pick]})),
      replaceText: (text: MarkedText) => changeText(held, () => text),
    }),
    [held],
  );

  return {...setters, value, picks, cursorPosition: Math.min(cursorPosition, value.length)};
}
