import {spokenEmojiName} from '@/utils/emoji/names';

import {parseMarkdown} from './parser/parse';
import {isParent, type MdNode} from './parser/tree';

/** A markdown text as one would read it out, without its marks. */
export function spokenText(markdown: string): string {
  // Single spaces are not matched: each match costs memory, and this makes the label of every post on the screen.
  return wordsOf(parseMarkdown(markdown))
    .replace(/\s{2,}|[^\S ]/g, ' ')
    .trim();
}

function wordsOf(node: MdNode): string {
  if (isParent(node)) {
    const words = node.children.map(wordsOf).join('');
    return BLOCKS.has(node.type) ? `${words} ` : words;
  }
  switch (node.type) {
    case 'at_mention':
      return `@${node.mentionName}`;
    case 'channelLink':
      return `~${node.channelName}`;
    case 'hashtag':
      return `#${node.hashtag}`;
    case 'emoji':
      return spokenEmojiName(node.emojiName);
    case 'image':
      return node.alt;
    case 'latexInline':
      return node.latexCode;
    default:
      return 'literal' in node ? node.literal : ' ';
  }
}

const BLOCKS: ReadonlySet<MdNode['type']> = new Set(['heading', 'item', 'paragraph', 'table_cell']);
