// Runs the published CommonMark examples against our tree.
import {parseMarkdown} from './parse';
import type {MdNode} from './tree';

type Example = {number: number; markdown: string; html: string};
const examples: Example[] = require('commonmark-spec').tests;

/** These examples say that a bare address is not a link. In our messages it is one. */
const BARE_ADDRESSES = [602, 608, 611, 612];

/** These hide the definitions of links that nothing uses. We show them, since "[Linh]: ok" is an answer. */
const UNUSED_DEFINITIONS = [207, 208, 210, 317, 536, 537, 538, 545, 563, 565, 567, 571, 592];
/** These show nothing at all, where we show the signs that were written. */
const EMPTY = [79, 126, 130, 144, 239, 240, 284, 484, 487];
/** These hide the first line of code if it stands right behind the fence. */
const CODE_BEHIND_FENCE = [143, 146];

const EXCEPTIONS = [...BARE_ADDRESSES, ...UNUSED_DEFINITIONS, ...EMPTY, ...CODE_BEHIND_FENCE];

const withTabs = (text: string) => text.replaceAll('→', '\t');
const escape = (text: string) =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;').replaceAll('"', '&quot;');
const address = (text: string) => escape(encodeURI(text).replace(/%25([\da-f]{2})/gi, '%$1'));

/** Removes what we do not keep: titles, and line breaks beside the tags of a block, which mean nothing outside code. */
const comparable = (html: string) =>
  html
    .replace(/ title="[^"]*"/g, '')
    .replace(/\s*(<\/?(?:p|h\d|ul|ol|li|blockquote|pre|hr)\b[^>]*>)\s*/g, '$1')
    .trim();

function toHtml(node: MdNode, isTight = false): string {
  const content = (tight = false) => ('children' in node ? node.children.map((n) => toHtml(n, tight)).join('') : '');
  switch (node.type) {
    case 'document':
      return content();
    case 'paragraph':
      return isTight ? `${content()}\n` : `<p>${content()}</p>`;
    case 'heading':
      return `<h${node.level}>${content()}</h${node.level}>`;
    case 'blockQuote':
      return `<blockquote>${content()}</blockquote>`;
    case 'list':
      return node.ordered
        ? `<ol${node.start === 1 ? '' : ` start="${node.start}"`}>${content(node.tight)}</ol>`
        : `<ul>${content(node.tight)}</ul>`;
    case 'item':
      return `<li>${content(isTight)}</li>`;
    case 'codeBlock':
      return `<pre><code${node.language && ` class="language-${node.language}"`}>${escape(node.literal)}</code></pre>`;
    case 'thematicBreak':
      return '<hr />';
    case 'htmlBlock':
      return `${node.literal}\n`;
    case 'htmlInline':
      return node.literal;
    case 'emph':
      return `<em>${content()}</em>`;
    case 'strong':
      return `<strong>${content()}</strong>`;
    case 'code':
      return `<code>${escape(node.literal)}</code>`;
    case 'link':
      return `<a href="${address(node.href)}">${content()}</a>`;
    case 'image':
      return `<img src="${address(node.src)}" alt="${escape(node.alt)}" />`;
    case 'hardBreak':
      return '<br />\n';
    case 'softBreak':
      return '\n';
    case 'at_mention':
      return `@${node.mentionName}`;
    case 'hashtag':
      return `#${node.hashtag}`;
    case 'text':
    case 'emoji':
      return escape(node.literal);
    default:
      return `unexpected ${node.type}`;
  }
}

test('every example is read as CommonMark says', () => {
  const results = examples
    .filter(({number}) => !EXCEPTIONS.includes(number))
    .map(({number, markdown, html}) => ({
      number,
      markdown,
      expected: comparable(withTabs(html)),
      got: comparable(toHtml(parseMarkdown(withTabs(markdown)))),
    }));
  expect(results.length).toBeGreaterThan(600);
  expect(results.filter(({expected, got}) => got !== expected)).toEqual([]);
});
