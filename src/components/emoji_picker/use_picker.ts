import type {FlashListRef} from '@shopify/flash-list';
import {useMemo, useRef, useState} from 'react';

import {searchCustomEmojis} from '@/actions/remote/custom_emoji';
import {CUSTOM_EMOJI_SEARCH_PAUSE_MS, EMOJIS_PER_ROW, EMOJIS_PER_ROW_TABLET} from '@/constants/emoji';
import {useObservedAll} from '@/database/hooks';
import {observeConfigBooleanValue} from '@/database/queries/config';
import {observeUsableCustomEmojis} from '@/database/queries/custom_emoji';
import {observeSkinTone} from '@/database/queries/preference';
import {observeRecentReactions} from '@/database/queries/system';
import type {Database} from '@/database/records/database';
import {useServer} from '@/database/server_context';
import type {DefaultImage} from '@/managers/navigation/screen_props';
import {useIsTablet} from '@/platform/device';
import {startDetached} from '@/utils/detached';
import {mapCustomEmojiNames} from '@/utils/emoji/names';
import {getEmojis, makeEmojiSearchIndex, searchEmojis} from '@/utils/emoji/search';
import {useDebounce} from '@/utils/hooks/use_debounce';

import {buildSections, type EmojiListItem} from './sections';

/** What couples the header, the list and the category bar of one picker. */
export type PickerState = ReturnType<typeof usePicker>;

export function usePicker(defaultImage?: DefaultImage) {
  const {serverUrl, database} = useServer();
  const stored = useObservedAll(() => observePickerInputs(database), [database]);
  const perRow = useIsTablet() ? EMOJIS_PER_ROW_TABLET : EMOJIS_PER_ROW;
  const hasDefaultImage = Boolean(defaultImage?.file || defaultImage?.imageUrl);
  const items = useMemo(
    () =>
      stored
        ? buildSections({...stored, customNames: mapCustomEmojiNames(stored.customEmojis), perRow, hasDefaultImage})
        : [],
    [stored, perRow, hasDefaultImage],
  );

  const [text, setText] = useState('');
  const askServer = useDebounce((term: string) => {
    if (term.length > 1) {
      startDetached(searchCustomEmojis(serverUrl, term), 'Searching custom emoji');
    }
  }, CUSTOM_EMOJI_SEARCH_PAUSE_MS);

  function changeText(newText: string) {
    setText(newText);
    askServer(toSearchTerm(newText));
  }

  return {stored, items, perRow, defaultImage, text, term: toSearchTerm(text), changeText, ...useCategories(items)};
}

/** The names that match the term, or all of them while it is empty. */
export function useSearchResults({stored, term}: PickerState): string[] {
  const {skinTone = 'default', customEmojis} = stored ?? {};
  const names = useMemo(() => getEmojis(skinTone, customEmojis ?? []), [skinTone, customEmojis]);
  const index = useMemo(() => makeEmojiSearchIndex(names), [names]);
  return useMemo(() => (term ? searchEmojis(index, term) : names), [index, names, term]);
}

/** Like `useSearchResults`, for a single search, as when Enter picks the first emoji. */
export function findEmojis({stored, term}: PickerState): string[] {
  const names = getEmojis(stored?.skinTone ?? 'default', stored?.customEmojis ?? []);
  return searchEmojis(makeEmojiSearchIndex(names), term);
}

function toSearchTerm(text: string): string {
  return text.replace(/^:|:$/g, '').trim();
}

function observePickerInputs(database: Database) {
  return {
    customEmojisEnabled: observeConfigBooleanValue(database, 'EnableCustomEmoji'),
    customEmojis: observeUsableCustomEmojis(database),
    recentEmojis: observeRecentReactions(database),
    skinTone: observeSkinTone(database),
  };
}

/** After a jump, the list's reports are ignored for this long, because a short last section never reaches the top. */
const JUMP_MS = 250;

function useCategories(items: EmojiListItem[]) {
  const listRef = useRef<FlashListRef<EmojiListItem>>(null);
  const jumpedAt = useRef(0);
  const [readKey, setReadKey] = useState<string>();
  const sections = items.filter((item) => item.type === 'section');
  return {
    listRef,
    sections,
    currentKey: readKey ?? sections.at(0)?.key,
    jumpTo: (key: string) => {
      jumpedAt.current = Date.now();
      setReadKey(key);
      const jump = listRef.current?.scrollToIndex({
        index: items.findIndex((item) => item.key === key),
        animated: false,
      });
      startDetached(Promise.resolve(jump), 'Jumping to a category');
    },
    onTitlePinned: (index: number) => {
      if (Date.now() - jumpedAt.current > JUMP_MS) {
        setReadKey(items[index]?.key);
      }
    },
  };
}
