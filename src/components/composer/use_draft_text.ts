import {type SetStateAction, useCallback, useEffect, useMemo, useState} from 'react';

import {updateDraftMessage} from '@/actions/local/draft';
import type {DraftPlace} from '@/actions/local/draft_change';
import {getDraftMessage, measureDraftImages} from '@/actions/local/draft_text';
import {appState} from '@/platform/app_state';
import {device} from '@/platform/device';
import {startDetached} from '@/utils/detached';

import type {TextSetters} from './keyboard/state';

/** A page that closes and an app that is killed wait for no write, so the text is saved while it is typed. */
const SAVE_WITHIN_MS = 300;

export type DraftText = TextSetters & {value: string; cursorPosition: number; save: () => void};

/** The text that a composer begins with; nothing until it has been read. */
export function useStoredDraftText(place: DraftPlace): string | undefined {
  const [text, setText] = useState<string>();
  useEffect(() => {
    const reading = getDraftMessage(place).then((draft) => setText('error' in draft ? '' : draft.message));
    startDetached(reading, 'Reading a draft');
  }, [place]);
  return text;
}

/** The text of one draft, which keeps itself stored. Another draft needs another view: give that a `key`. */
export function useDraftText(place: DraftPlace, storedText: string): DraftText {
  const [keeper] = useState(() => createKeeper(place, storedText));
  const [value, setValue] = useState(storedText);
  const [cursorPosition, updateCursorPosition] = useState(storedText.length);
  const updateValue = useCallback((change: SetStateAction<string>) => setValue(keeper.change(change)), [keeper]);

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
      value,
      cursorPosition: Math.min(cursorPosition, value.length),
      updateValue,
      updateCursorPosition,
      save() {
        keeper.save();
        startDetached(measureDraftImages(place, value), 'Measuring the pictures of a draft');
      },
    }),
    [value, cursorPosition, updateValue, keeper, place],
  );
}

/** Holds text and place together, so that no text is ever saved under another channel. */
function createKeeper(place: DraftPlace, storedText: string) {
  let text = storedText;
  let timer: ReturnType<typeof setTimeout> | undefined;

  // A text is saved also when it has not changed, in case that an earlier write has failed.
  function save() {
    if (timer !== undefined || text) {
      startDetached(updateDraftMessage(place.serverUrl, place.channelId, place.rootId, text), 'Saving a draft');
    }
    clearTimeout(timer);
    timer = undefined;
  }

  function change(next: SetStateAction<string>): string {
    text = typeof next === 'function' ? next(text) : next;
    timer ??= setTimeout(save, SAVE_WITHIN_MS);
    return text;
  }

  return {change, save};
}
