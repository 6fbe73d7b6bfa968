import {useMemo} from 'react';
import {combineLatest, map} from 'rxjs';

import {searchCustomEmojis} from '@/actions/remote/custom_emoji';
import {handleReactionToLatestPost} from '@/actions/remote/reaction';
import {CUSTOM_EMOJI_SEARCH_PAUSE_MS} from '@/constants/emoji';
import {useObserved} from '@/database/hooks';
import {observeUsableCustomEmojis} from '@/database/queries/custom_emoji';
import {observeSkinTone} from '@/database/queries/preference';
import type {Database} from '@/database/records/database';
import {useServer} from '@/database/server_context';
import {tellingFailure} from '@/managers/snack_bar';
import {startDetached} from '@/utils/detached';
import {glyphByName} from '@/utils/emoji/names';
import {type EmojiSearchIndex, getEmojis, makeEmojiSearchIndex, searchEmojis} from '@/utils/emoji/search';
import {useDelayedSearch} from '@/utils/hooks/use_delayed_search';

import {EmojiItem} from '../rows';
import {filled, type Scope, type Section} from '../suggestion';
import {getMatchTermForEmoji, SHORTCODE_REGEX} from '../terms';
import type {TypedText} from '../use_typed_text';

const REACTION_REGEX = /^[+-]:[^:\s]+$/;

/** Emoji after ":". With `mayReact`, a text of only "+:name" or "-:name" means a reaction to the latest message. */
export function useEmojiSuggestions(text: TypedText, scope: Scope, isOn: boolean, mayReact = false): Section[] {
  const {serverUrl, database} = useServer();
  const term = isOn && !scope.isSearch ? getMatchTermForEmoji(text.open) : undefined;
  const search = useObserved(() => observeEmojiSearch(database), [database]);
  const names = useMemo(() => (term && search ? search(term) : []), [search, term]);

  // What the server finds is stored, and so joins the suggestions.
  useDelayedSearch({
    term,
    waitMs: CUSTOM_EMOJI_SEARCH_PAUSE_MS,
    search: (wanted) => searchCustomEmojis(serverUrl, wanted),
  });

  function take(name: string) {
    if (mayReact && REACTION_REGEX.test(text.value)) {
      const reacting = handleReactionToLatestPost(serverUrl, name, text.value.startsWith('+'), scope);
      startDetached(tellingFailure(reacting), 'Reacting');
      text.replaceAll('');
    } else {
      text.complete(SHORTCODE_REGEX, glyphByName(name) ?? `:${name}:`);
    }
  }

  const suggestions = names.map((name) => ({key: name, view: <EmojiItem name={name} />, take: () => take(name)}));
  return filled([{key: 'emojis', suggestions, testID: 'autocomplete.emoji_suggestion.flat_list'}]);
}

/** Most texts hold no emoji, so the index is built only for the first search. */
function observeEmojiSearch(database: Database) {
  return combineLatest([observeSkinTone(database), observeUsableCustomEmojis(database)]).pipe(
    map(([skinTone, customEmojis]) => {
      let index: EmojiSearchIndex | undefined;
      return (term: string) => searchEmojis((index ??= makeEmojiSearchIndex(getEmojis(skinTone, customEmojis))), term);
    }),
  );
}
