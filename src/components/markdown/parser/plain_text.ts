import {findMatches, LETTERS, NAME_CHARACTERS} from '@/utils/characters';
import {findWrittenEmojis} from '@/utils/emoji/text';

import {textNode, type MdNode} from './tree';

type Options = {minimumHashtagLength: number; isLinkLabel: boolean};

/** A node, and the part of the text that it replaces. */
type Find = {index: number; length: number; node: MdNode};

/** The name keeps a final ".", "_" or "-": only a search for the user can tell whether that belongs to it. */
const MENTION = new RegExp(String.raw`(?<![A-Za-z0-9])@(?![.\-])([${NAME_CHARACTERS}]+)`, 'gu');
const CHANNEL_LINK = /(?<![\w~])~([a-z0-9][\w-]*)/gi;

/** Includes marks that many scripts need inside a word: combining accents, and those from Devanagari to Tibetan. */
const TAG_CHARACTERS = String.raw`${LETTERS}\u0300-\u036f\u0900-\u0963\u0966-\u0fff\d`;
const HASHTAG = new RegExp(String.raw`(?<![\w#])#([${LETTERS}][${TAG_CHARACTERS}._\-]*)(?<![._\-])`, 'gu');

/** Finds mentions, channel links, hashtags and emoji in a text that holds no other markup. */
export function splitPlainText(text: string, options: Options): MdNode[] {
  if (!/[@~#:;<]|x-d/i.test(text)) {
    return text ? [textNode(text)] : [];
  }
  const nodes: MdNode[] = [];
  let position = 0;
  const takeTextUpTo = (end: number) => {
    if (end > position) {
      nodes.push(textNode(text.slice(position, end)));
    }
  };

  for (const {index, length, node} of findAll(text, options)) {
    if (index >= position) {
      takeTextUpTo(index);
      nodes.push(node);
      position = index + length;
    }
  }
  takeTextUpTo(text.length);
  return nodes;
}

function findAll(text: string, {minimumHashtagLength, isLinkLabel}: Options): Find[] {
  const emojis = findWrittenEmojis(text).map(({name, literal, index}): Find => {
    return {index, length: literal.length, node: {type: 'emoji', emojiName: name, literal}};
  });
  // A press anywhere on a link must follow the link, so nothing else in its label can be pressed.
  if (isLinkLabel) {
    return emojis;
  }

  const marked = (pattern: RegExp, toNode: (name: string) => MdNode): Find[] =>
    findMatches(text, pattern).map((match) => ({index: match.index, length: match[0].length, node: toNode(match[1])}));
  return [
    ...emojis,
    ...marked(MENTION, (mentionName) => ({type: 'at_mention', mentionName})),
    ...marked(CHANNEL_LINK, (channelName) => ({type: 'channelLink', channelName})),
    ...marked(HASHTAG, (hashtag) => ({type: 'hashtag', hashtag})).filter(({length}) => length > minimumHashtagLength),
  ].sort((a, b) => a.index - b.index);
}
