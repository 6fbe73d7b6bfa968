// Each function takes the text before the cursor, and returns `undefined` if no such word is being typed.

import {getEmoticonName} from '@/utils/emoji/text';
import {
  AT_MENTION_REGEX,
  AT_MENTION_SEARCH_REGEX,
  CHANNEL_MENTION_REGEX,
  CHANNEL_MENTION_REGEX_DELAYED,
  CHANNEL_MENTION_SEARCH_REGEX,
} from '@/utils/mention_patterns';

export const SHORTCODE_REGEX = /(?<=^|\s|^[+-]):([^:\s]{2,})$/;

export function getMatchTermForAtMention(text: string, isSearch: boolean): string | undefined {
  const term = isSearch ? AT_MENTION_SEARCH_REGEX.exec(text)?.[1].replace(/^@/, '') : AT_MENTION_REGEX.exec(text)?.[2];
  return term?.toLowerCase();
}

export function getMatchTermForChannelMention(text: string, isSearch: boolean, isDelayed: boolean): string | undefined {
  if (isSearch) {
    return CHANNEL_MENTION_SEARCH_REGEX.exec(text)?.[1].toLowerCase();
  }
  const match = (isDelayed ? CHANNEL_MENTION_REGEX_DELAYED : CHANNEL_MENTION_REGEX).exec(text);
  const strikesThrough = match && text[match.index - 1] === '~';
  return strikesThrough ? undefined : match?.[2].toLowerCase();
}

/** Suggests nothing for an emoticon, which is complete: Enter after ":-D" must not insert a flag. */
export function getMatchTermForEmoji(text: string): string | undefined {
  const match = SHORTCODE_REGEX.exec(text);
  return match && !getEmoticonName(match[0]) ? match[1] : undefined;
}
