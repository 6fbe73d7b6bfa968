import Fuse from 'fuse.js';

import {unique} from '@/utils/lists';

import {mapCustomEmojiNames, withSkinTone, type NamedEmoji} from './names';
import {getEmojiTables} from './tables';

export type EmojiSearchIndex = Fuse<string>;

const SKIN_ENDING = /(_medium)?(_light|_dark)?_skin_tone$/;

/** Every name that a search offers: the standard ones in the user's skin tone, then the server's own. */
export function getEmojis(skinTone: string, customEmojis: readonly NamedEmoji[]): string[] {
  const {Emojis, EmojiIndicesByCategory} = getEmojiTables();
  const aliases = [...EmojiIndicesByCategory.values()].flat().flatMap((index) => Emojis[index].short_names);
  return unique([...aliases.map((alias) => withSkinTone(alias, skinTone)), ...mapCustomEmojiNames(customEmojis)]);
}

/** Takes a while: keep the index as long as the names stay the same. */
export function makeEmojiSearchIndex(names: readonly string[]): EmojiSearchIndex {
  // The threshold lets one letter in three be wrong.
  return new Fuse(names, {
    findAllMatches: true,
    ignoreLocation: true,
    includeScore: true,
    shouldSort: false,
    threshold: 0.35,
  });
}

/** Names that begin with the term, then those that hold it, then those that resemble it; short ones first. */
export function searchEmojis(index: EmojiSearchIndex, term: string): string[] {
  const wanted = term.toLowerCase();
  const rankOf = (name: string, score: number) => {
    const position = name.toLowerCase().indexOf(wanted);
    return position < 0 ? 2 + score : Math.min(position, 1);
  };
  return index
    .search(wanted)
    .map(({item: name, score = 0}) => {
      const plainName = name.replace(SKIN_ENDING, '');
      return {name, rank: rankOf(plainName, score), length: plainName.length};
    })
    .sort((a, b) => a.rank - b.rank || a.length - b.length)
    .map(({name}) => name);
}
