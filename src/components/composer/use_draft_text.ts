import {type SetStateAction, useEffect, useLayoutEffect, useMemo, useState} from 'react';

import {moveDraftToThread} from '@/actions/local/draft';
import type {DraftPlace} from '@/actions/local/draft_change';
import {getDraftText, measureDraftImages, saveDraftText} from '@/actions/local/draft_text';
import {Events} from '@/constants/events';
import {DraftEditPostUploadManager} from '@/managers/draft_uploads';
import {appState} from '@/platform/app_state';
import {device} from '@/platform/device';
import {events} from '@/platform/events';
import type {MentionPick} from '@/types/draft';
import {startDetached} from '@/utils/detached';
import {useAppEvent} from '@/utils/hooks/use_app_event';
import {
  changeMarkedText,
  continueMarkedText,
  joinMarkedTexts,
  type MarkedText,
  withoutBeginning,
} from '@/utils/marked_text';

import type {TextSetters} from './keyboard/state';

/** A page that closes and an app that is killed wait for no write, so the text is saved while it is typed. */
const SAVE_WITHIN_MS = 300;

export type DraftText = TextSetters & {
  value: string;
  picks: readonly MentionPick[];
  cursorPosition: number;
  /** Notes who is meant by a name that the text already holds. */
  addPick: (pick: MentionPick) => void;
  replaceText: (text: MarkedText) => void;
  /** Takes out a text that was sent, and tells where its draft is stored. What was typed since stays. */
  takeOut: (sent: string) => DraftPlace;
  save: () => void;
};

const NO_TEXT: MarkedText = {text: '', picks: []};

/** The text that a composer begins with, or `undefined` until it has been read. */
export function useStoredDraftText(place: DraftPlace): MarkedText | undefined {
  const [text, setText] = useState<MarkedText>();
  useEffect(() => {
    startDetached(getDraftText(place).then(setText), 'Reading a draft');
  }, [place]);
  return text;
}

/**
 * Holds the text of one draft and stores it as it changes. Give the component a `key` for each draft. `place` may
 * change only when a thread begins with the first message of this composer, which then keeps its draft.
 */
export function useDraftText(place: DraftPlace, storedText: MarkedText): DraftText {
  const [keeper] = useState(() => createKeeper(place, storedText));
  const [{text: value, picks}, setMarked] = useState(storedText);
  const [cursorPosition, setCursorPosition] = useState(storedText.text.length);
  const setters = useMemo(
    () => ({
      updateValue: (next: SetStateAction<string>) => setMarked(keeper.changeText(next)),
      updateCursorPosition: (next: SetStateAction<number>) => setCursorPosition(keeper.moveCursor(next)),
      addPick: (pick: MentionPick) =>
        setMarked(keeper.change(({text, picks: others}) => ({text, picks: [...others, pick]}))),
      replaceText: (text: MarkedText) => setMarked(keeper.change(() => text)),
    }),
    [keeper],
  );

  // A text that could not be sent is put before whatever has been written since.
  useAppEvent(Events.DRAFT_RETURNED, (itsPlace, unsent) => {
    if (keeper.isFor(itsPlace)) {
      setMarked(keeper.takeBack(unsent));
    }
  });

  // A draft can be open twice: in a conversation with an agent, and in the agents' chat beside it. When one closes, the
  // other goes on with its text. Otherwise its next save would overwrite that. Once the chat has begun a thread, it has a
  // draft of its own.
  useAppEvent(Events.DRAFT_LEFT, (itsPlace, left) => {
    if (keeper.isFor(itsPlace) && itsPlace.rootId === place.rootId) {
      setMarked(keeper.change((own) => continueMarkedText(own, left)));
    }
  });

  // The other composer may still hold the text from which the sent one was made.
  useAppEvent(Events.DRAFT_SENT, (itsPlace, sent, sender) => {
    if (sender !== keeper && keeper.isFor(itsPlace) && itsPlace.rootId === place.rootId) {
      setMarked(sender ? keeper.forget(sent, sender.begunWith) : keeper.takeOut(sent));
    }
  });

  useLayoutEffect(() => keeper.noteShown(value));
  useEffect(() => keeper.goTo(place), [keeper, place]);

  useEffect(() => {
    const subscriptions = [
      appState.onChange((state) => state !== 'active' && keeper.save()),
      // When the layout changes, the new composer reads the draft before this one is unmounted.
      device.onTabletChange(keeper.save),
    ];
    return () => {
      subscriptions.forEach((subscription) => subscription.remove());
      keeper.leave();
    };
  }, [keeper]);

  return useMemo(
    () => ({
      ...setters,
      value,
      picks,
      cursorPosition: Math.min(cursorPosition, value.length),
      takeOut(sent) {
        events.emit(Events.DRAFT_SENT, place, sent, keeper);
        setMarked(keeper.takeOut(sent));
        return keeper.place();
      },
      save() {
        keeper.save();
        startDetached(measureDraftImages(place, value), 'Measuring the pictures of a draft');
      },
    }),
    [value, picks, cursorPosition, setters, keeper, place],
  );
}

/** Holds text and place together, so that no text is ever saved under another channel. */
function createKeeper(firstPlace: DraftPlace, storedText: MarkedText) {
  let place = firstPlace;
  let marked = storedText;
  let cursor = storedText.text.length;
  /** Has returned, but the field does not show it yet: what is typed meanwhile comes without it. */
  let unshown = '';
  let timer: ReturnType<typeof setTimeout> | undefined;

  // Save the text even if it has not changed, because an earlier write may have failed.
  function save() {
    if (timer !== undefined || marked.text) {
      startDetached(saveDraftText(place, marked), 'Saving a draft');
    }
    stopTimer();
  }

  function stopTimer() {
    clearTimeout(timer);
    timer = undefined;
  }

  function change(next: (current: MarkedText) => MarkedText): MarkedText {
    marked = next(marked);
    timer ??= setTimeout(save, SAVE_WITHIN_MS);
    return marked;
  }

  return {
    begunWith: storedText.text,
    change,
    changeText: (next: SetStateAction<string>) =>
      change((current) =>
        changeMarkedText(current, typeof next === 'function' ? next(current.text) : unshown + next, cursor),
      ),
    takeOut(sent: string): MarkedText {
      change((current) => withoutBeginning(current, sent));
      // The draft goes once the message is stored. Saving an empty text would delete it even if that fails.
      if (!marked.text) {
        stopTimer();
      }
      return marked;
    },
    takeBack(unsent: MarkedText): MarkedText {
      unshown = unsent.text && `${unsent.text}\n${unshown}`;
      return change((later) => joinMarkedTexts(unsent, later));
    },
    noteShown(value: string) {
      if (value === marked.text) {
        unshown = '';
      }
    },
    moveCursor(next: SetStateAction<number>): number {
      cursor = typeof next === 'function' ? next(cursor) : next;
      return cursor;
    },
    /** Saves nothing, because the composer that has sent the text may hold the next one by then. */
    forget(sent: string, begunWith: string): MarkedText {
      if (sent.startsWith(marked.text) || marked.text === begunWith) {
        stopTimer();
        marked = NO_TEXT;
        unshown = '';
      }
      return marked;
    },
    isFor: ({serverUrl, channelId, rootId}: DraftPlace) =>
      serverUrl === place.serverUrl &&
      channelId === place.channelId &&
      [firstPlace.rootId, place.rootId].includes(rootId),
    place: () => place,
    goTo(next: DraftPlace) {
      if (next.rootId && !place.rootId) {
        startDetached(moveDraftToThread(place, next.rootId), 'Moving a draft into its thread');
        DraftEditPostUploadManager.moveToThread(place, next.rootId);
      }
      place = next;
    },
    save,
    leave() {
      save();
      if (marked.text) {
        events.emit(Events.DRAFT_LEFT, place, marked);
      }
    },
  };
}
