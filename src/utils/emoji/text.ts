import {reEmoji, reEmoticon} from '@/constants/emoji';
import {findMatches, splitGraphemes} from '@/utils/characters';
import {CODE_REGEX} from '@/utils/mention_patterns';

import {getEmojiByName, isValidNamedEmoji, type NamedEmoji} from './names';

/** An emoji as it is written in a text. Whether anybody knows an emoji of this name is still open. */
type WrittenEmoji = {name: string; literal: string; index: number};

const MAX_JUMBO_EMOJIS = 8;

/** In the order of the groups of `reEmoticon`. */
const EMOTICON_NAMES = [
  'slightly_smiling_face',
  'wink',
  'open_mouth',
  'scream',
  'smirk',
  'smile',
  'stuck_out_tongue_closed_eyes',
  'stuck_out_tongue',
  'rage',
  'slightly_frowning_face',
  'cry',
  'confused',
  'confounded',
  'neutral_face',
  'flushed',
  'mask',
  'heart',
  'broken_heart',
  'cry',
];

const unanchored = (pattern: RegExp) => pattern.source.slice(1);

/** A name does not begin inside a word ("12:30:"), and an emoticon stands by itself ("f(x):)" holds none). */
const WRITTEN_EMOJI = new RegExp(
  String.raw`(?<![a-z0-9])${unanchored(reEmoji)}|(?<![^\s*_~])${unanchored(reEmoticon)}`,
  'gi',
);

const REACTION_SHORTCUT = /^([+-]):([\w+-]+):$/;

/** Pictographs, but not those that are plain text unless U+FE0F follows; flags; keycaps. */
const UNICODE_EMOJI = /^(?![©®™]$)[\p{Extended_Pictographic}\u{1f1e6}-\u{1f1ff}]|\u20e3$/u;

/** The names between colons and the emoticons of a plain text, from left to right. */
export function findWrittenEmojis(text: string): WrittenEmoji[] {
  return findMatches(text, WRITTEN_EMOJI).map(({0: literal, 1: name, index}) => ({
    name: name?.toLowerCase() ?? getEmoticonName(literal),
    literal,
    index,
  }));
}

export function getEmoticonName(emoticon: string): string | undefined {
  const groups = reEmoticon.exec(emoticon)?.slice(1) ?? [];
  return EMOTICON_NAMES[groups.findIndex(Boolean)];
}

/** The names of the emoji that a message may use outside its code. */
export function matchEmoticons(message: string): string[] {
  return findWrittenEmojis(message.replace(CODE_REGEX, ' ')).map(({name}) => name);
}

/** Reads "+:smile:" and "-:smile:", which react to the latest post instead of being sent. */
export function isReactionMatch(
  message: string,
  customEmojis: readonly NamedEmoji[],
): {emoji: string; add: boolean} | undefined {
  const [, sign, emoji] = REACTION_SHORTCUT.exec(message.trim()) ?? [];
  return emoji && getEmojiByName(emoji, customEmojis) ? {emoji, add: sign === '+'} : undefined;
}

/** Whether a message is a few emoji and nothing else, so that it is drawn large. */
export function hasJumboEmojiOnly(message: string, customEmojiNames: readonly string[]): boolean {
  const rest = message.replace(WRITTEN_EMOJI, '');
  // Most messages end here, before their characters are counted.
  if (/[a-z]/i.test(rest)) {
    return false;
  }
  const [written, glyphs] = [findWrittenEmojis(message), splitGraphemes(rest.replace(/\s/g, ''))];
  const count = written.length + glyphs.length;
  return (
    count > 0 &&
    count <= MAX_JUMBO_EMOJIS &&
    glyphs.every((glyph) => UNICODE_EMOJI.test(glyph)) &&
    written.every(({name}) => isValidNamedEmoji(name, customEmojiNames))
  );
}
