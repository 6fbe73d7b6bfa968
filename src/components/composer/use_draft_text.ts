import {type SetStateAction, useEffect, useMemo, useState} from 'react';

import {moveDraftToThread, updateDraftMessage} from '@/actions/local/draft';
import type {DraftPlace} from '@/actions/local/draft_change';
import {getDraftText, measureDraftImages} from '@/actions/local/draft_text';
import {Events} from '@/constants/events';
import {DraftEditPostUploadManager} from '@/managers/draft_uploads';
import {appState} from '@/platform/app_state';
import {device} from '@/platform/device';
import type {MentionPick} from '@/types/draft';
import {startDetached} from '@/utils/detached';
import {useAppEvent} from '@/utils/hooks/use_app_event';
import {changeMarkedText, joinMarkedTexts, type MarkedText} from '@/utils/marked_text';

import type {TextSetters} from './keyboard/state';

/** A page that closes and an app that is killed wait for no write, so the text is saved while it is typed. */
const SAVE_WITHIN_MS = 300;

export type DraftText = TextSetters & {
  value: string;
  picks: readonly MentionPick[];
  cursorPosition: number;
  /** For a name that the text holds already. */
  addPick: (pick: MentionPick) => void;
  save: () => void;
};

const NO_TEXT: MarkedText = {text: '', picks: []};

/** The text that a composer begins with; nothing until it has been read. */
export function useStoredDraftText(place: DraftPlace): MarkedText | undefined {
  const [text, setText] = useState<MarkedText>();
  useEffect(() => {
    const reading = getDraftText(place).then((draft) => setText('error' in draft ? NO_TEXT : draft));
    startDetached(reading, 'Reading a draft');
  }, [place]);
  return text;
}

/**
 * The text of one draft, which keeps itself stored. Another draft needs another view: give that a `key`. Only a thread
 * that has begun with this composer takes its draft over.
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
    }),
    [keeper],
  );

  // A text that did not go out comes before whatever has been written since.
  useAppEvent(Events.DRAFT_RETURNED, (itsPlace, unsent) => {
    if (keeper.isFor(itsPlace)) {
      setMarked(keeper.change((later) => joinMarkedTexts(unsent, later)));
    }
  });

  useEffect(() => keeper.goTo(place), [keeper, place]);

  useEffect(() => {
    const subscriptions = [
      appState.onChange((state) => state !== 'active' && keeper.save()),
      // The composer of the other layout reads the draft before this one has gone.
      device.onTabletChange(keeper.save),
    ];
    return () => {
      subscriptions.forEach((subscription) => subscription.remove());
      keeper.save();
    };
  }, [keeper]);

  return useMemo(
    () => ({
      ...setters,
      value,
      picks,
      cursorPosition: Math.min(cursorPosition, value.length),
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
  let timer: ReturnType<typeof setTimeout> | undefined;

  // A text is saved also when it has not changed, in case that an earlier write has failed.
  function save() {
    const {text, picks} = marked;
    if (timer !== undefined || text) {
      startDetached(updateDraftMessage(place.serverUrl, place.channelId, place.rootId, text, picks), 'Saving a draft');
    }
    clearTimeout(timer);
    timer = undefined;
  }

  function change(next: (current: MarkedText) => MarkedText): MarkedText {
    marked = next(marked);
    timer ??= setTimeout(save, SAVE_WITHIN_MS);
    return marked;
  }

  return {
    change,
    changeText: (next: SetStateAction<string>) =>
      change((current) => changeMarkedText(current, typeof next === 'function' ? next(current.text) : next, cursor)),
    moveCursor(next: SetStateAction<number>): number {
      cursor = typeof next === 'function' ? next(cursor) : next;
      return cursor;
    },
    isFor: ({serverUrl, channelId, rootId}: DraftPlace) =>
      serverUrl === place.serverUrl &&
      channelId === place.channelId &&
      [firstPlace.rootId, place.rootId].includes(rootId),
    goTo(next: DraftPlace) {
      if (next.rootId && !place.rootId) {
        startDetached(moveDraftToThread(place, next.rootId), 'Moving a draft into its thread');
        DraftEditPostUploadManager.moveToThread(place, next.rootId);
      }
      place = next;
    },
    save,
  };
}
