import {containsCjk, escapeRegex, findMatches, WORD_END, WORD_START} from '@/utils/characters';
import {oncePer} from '@/utils/functions';
import type {SearchPattern} from '@/utils/search_terms';

import {replaceNodes, textNode, type Highlight, type MdDocument, type MdNode} from '../parser/tree';

export type HighlightKey = {key: string; caseSensitive?: boolean};

/** Underscores after a word do not belong to it. */
const KEY_END = `(?=_*${WORD_END})`;

/** Marks the words and @-mentions of which the user is notified. */
export function highlightMentions(root: MdDocument, keys: readonly HighlightKey[]): void {
  const {inText, inMention} = mentionKeysToPatterns(keys);
  replaceNodes(root, (node) => {
    if (node.type === 'at_mention' && inMention.some((pattern) => pattern.test(`@${node.mentionName}`))) {
      return [wrapNode('mention_highlight', node)];
    }
    return node.type === 'text' ? highlightTextNode(node, inText, 'mention_highlight') : undefined;
  });
}

export function highlightWithoutNotification(root: MdDocument, keys: readonly HighlightKey[]): void {
  const patterns = highlightKeysToPatterns(keys);
  replaceNodes(root, (node) =>
    node.type === 'text' ? highlightTextNode(node, patterns, 'highlight_without_notification') : undefined,
  );
}

export function highlightSearchPatterns(root: MdDocument, searchPatterns: readonly SearchPattern[]): void {
  const patterns = searchPatterns.map(({pattern}) => pattern);
  replaceNodes(root, (node) =>
    node.type === 'text' || node.type === 'code' ? highlightTextNode(node, patterns, 'search_highlight') : undefined,
  );
}

// The patterns are kept, because all messages of a list are searched for the same keys.
const mentionKeysToPatterns = oncePer((all: readonly HighlightKey[]) => {
  const keys = all.filter(isNotBlank);
  return {
    inText: keys.map(({key, caseSensitive}) => new RegExp(asWord(key), caseSensitive ? 'g' : 'gi')),
    inMention: keys.map(({key, caseSensitive}) => {
      return new RegExp(String.raw`@${escapeRegex(key.replace('@', ''))}\.?\b`, caseSensitive ? '' : 'i');
    }),
  };
});

/** Longest first, so that "new york" wins over "new". */
const highlightKeysToPatterns = oncePer((keys: readonly HighlightKey[]) =>
  keys
    .filter(isNotBlank)
    .sort((a, b) => b.key.length - a.key.length)
    .map(({key}) => new RegExp(asWord(key), 'gi')),
);

function isNotBlank({key}: HighlightKey): boolean {
  return key.trim() !== '';
}

function asWord(key: string): string {
  return containsCjk(key) ? escapeRegex(key) : `${WORD_START}${escapeRegex(key)}${KEY_END}`;
}

/** Splits a node at its matches, if any. If two patterns match at the same place, the earlier pattern wins. */
function highlightTextNode(node: MdNode<'text' | 'code'>, patterns: RegExp[], kind: Highlight): MdNode[] | undefined {
  const text = node.literal;
  const matches = patterns.flatMap((pattern) => findMatches(text, pattern)).sort((a, b) => a.index - b.index);
  if (matches.length === 0) {
    return undefined;
  }

  const pieces: MdNode[] = [];
  let position = 0;
  for (const {0: found, index} of matches) {
    if (index >= position) {
      pieces.push(textNode(text.slice(position, index)), wrapNode(kind, {...node, literal: found}));
      position = index + found.length;
    }
  }
  pieces.push(textNode(text.slice(position)));
  return pieces.filter((piece) => piece.type !== 'text' || piece.literal !== '');
}

function wrapNode(kind: Highlight, node: MdNode): MdNode {
  return {type: kind, children: [node]};
}
