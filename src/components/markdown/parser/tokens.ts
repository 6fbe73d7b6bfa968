// Our additions to markdown-it. Mentions and emoji are found later, in the remaining text: see plain_text.ts.
import MarkdownIt, {type StateBlock, type StateInline, type Token} from 'markdown-it';

import {getHighlightLanguageName} from '@/utils/code_languages';

import type {ImageSize} from './tree';

/** The parser fills up short rows of a table, so a few thousand characters could become a million cells. */
const MAX_BLOCK_TOKENS = 6000;
/** The limit for one paragraph. More could not be drawn, so parsing it would be a waste. */
const MAX_INLINE_TOKENS = 4000;
/** A quote counts as one level, a list as two. */
const MAX_BLOCK_DEPTH = 32;

/** To spare prices, a formula has no space just inside its "$" signs, and no letter or digit just outside. */
const INLINE_LATEX = /(?<![\w$])\$([^\s$`][^\n$`]*)(?<![\s\\])\$(?![\w$])/y;
/** Matches what follows the address in `![text](address =200x100 "title")`. Width or height may be missing. */
const IMAGE_SIZE_ENDING = /\s+=(?=x?\d)(\d{0,5}(?:x\d{0,5})?)(?:\s+(?:"[^"]*"|'[^']*'))?\s*\)/y;
/**
 * Matches what may follow the opening fence of a block of code: a language, and settings as in `js {1,3} title="x"`.
 */
const LANGUAGE = /^([\p{L}\d+#_-]{1,20})((?:\s+(?:\{[^}:]*\}|[\w-]+=(?:"[^"]*"|[^\s"]+)))*)$/u;
const SCHEME = /(?<![a-z\d\\])(?:https?|ftp|tavrinelle)$/i;
/**
 * Matches the name of a user, and what else may belong to an address. An escaped bracket belongs to the text around it.
 */
const ADDRESS = /((?:[^\s@/?#()[\]<>]{1,50}@)?)((?:(?!\\[[\]])[^\s\u200b"`]){1,9999})/y;
/**
 * Matches an address and what follows it without a space: emoji, or words of a script that has no spaces, as in
 * "https://site.example/aを見て". Such words do belong to the address after a sign that joins, as in
 * "https://site.example/wiki/日本_(曲)", but not right after its first slash. So do signs that are drawn as text:
 * "https://site.example/I♥B".
 */
const WORDS_BEHIND_ADDRESS =
  /^([!-~]+(?<![./=#&:_-]\(?)|[^/]+\/)(?:[\u0e00-\u0eff\u3040-\u9fff\uac00-\ud7a3\p{Emoji_Presentation}]|\p{Extended_Pictographic}\ufe0f).*/u;
/** Matches what may end the formatting of an address: "_https://site.example_." */
const SIGNS_AT_END = /([*_~])\1{0,2}(?=[^\s\w]{0,9}$)/g;
const UNSAFE_ADDRESS = /^(?:javascript|vbscript|file|data):/i;

const markdown = new MarkdownIt({html: true, linkify: true, maxNesting: MAX_BLOCK_DEPTH + 8}).disable([
  'text_join',
  // `parse` needs the definitions.
  'strip_references',
]);

// Addresses stay as written: the server lists the images of a post that way, and no address can pose as another.
markdown.normalizeLink = (address) => address;
markdown.normalizeLinkText = (address) => address;
// Browsers ignore spaces and control characters in a scheme, so the check ignores them too.
markdown.validateLink = (address) => !UNSAFE_ADDRESS.test(address.replace(/[^!-\uffff]/g, ''));

// Without a scheme only "www." makes a link, or "main.py" and "notes.md" would be links too.
markdown.linkify
  .set({fuzzyLink: false})
  .add('//', null)
  .add('www.', {validate: (text, position) => addressLength(text, position)})
  .add('tel:', {validate: (text, position) => matchAt(/\+?[\d().-]*\d/y, text, position)?.[0].length ?? 0});

// With `alt: ['blockquote']`, the parser also runs this rule before each row of a table.
markdown.block.ruler.before('table', 'cut', cutOversized, {alt: ['blockquote']});
markdown.inline.ruler.before('text', 'cut', cutOverlongParagraph);
markdown.inline.ruler.at('linkify', webAddress);
markdown.inline.ruler.before('emphasis', 'latex_inline', inlineLatex);
markdown.inline.ruler.after('image', 'sized_image', sizedImage);

let latest: {text: string; tokens: Token[]} = {text: '', tokens: []};

/** Keeps the latest result, because a message is parsed twice in a row: for the label of its post, and to be drawn. */
export function tokenize(text: string): readonly Token[] {
  if (text !== latest.text) {
    latest = {text, tokens: parse(text)};
  }
  return latest.tokens;
}

/** A line like "[1]: https://site.example" is hidden only if a link uses its label: "[Linh]: ok" is an answer. */
function parse(text: string): Token[] {
  const tokens = markdown.parse(text, {});
  const definitions = tokens.filter(isDefinition);
  if (definitions.length === 0) {
    return tokens;
  }
  // Machines write comments as "[//]: # (comment)".
  const hidden = new Set(['//', ...tokens.flatMap(labelsIn)]);
  const lines = text.split(/\r\n?|\n/);
  for (const {map, meta} of definitions) {
    if (map) {
      const line = lines[map[0]];
      // Right under a line of text, a definition would not count. So an empty line goes before it, also in a quote.
      lines[map[0]] = hidden.has(meta?.label) ? line.replace(/^[ >]*/, '$&\n$&') : line.replace('[', '\\[');
    }
  }
  return markdown.parse(lines.join('\n'), {}).filter((token) => !isDefinition(token));
}

function isDefinition({type}: Token): boolean {
  return type === 'reference_definition';
}

/** The labels of definitions that links and images use. */
function labelsIn(token: Token): unknown[] {
  return isDefinition(token) ? [] : [token.meta?.label, ...(token.children ?? []).flatMap(labelsIn)];
}

/**
 * The code between two fences, and its language. Many people write the first line of their code right behind the
 * opening fence, and the closing fence right behind the last one.
 */
export function fencedCode({info, content, markup}: Token): {literal: string; language: string} {
  const firstLine = info.trim();
  const literal = content.endsWith(markup) ? content.slice(0, -markup.length) : content;
  const [, language = '', settings] = LANGUAGE.exec(markdown.utils.unescapeAll(firstLine)) ?? [];
  return firstLine === '' || (literal && (settings ? getHighlightLanguageName(language) : language))
    ? {literal, language}
    : {literal: `${firstLine}\n${literal}`, language: ''};
}

export function imageSizeOf(token: Token): ImageSize | undefined {
  const [width, height] = token.info.split('x').map((side) => Number(side) || undefined);
  return width || height ? {width, height} : undefined;
}

/** Reads an address with a scheme as a whole, before signs in it can mean italics or a mention. */
function webAddress(state: StateInline, isOnlyAsked: boolean): boolean {
  const {src, pos} = state;
  const isPossible = state.linkLevel === 0 && src.startsWith('://', pos);
  const [scheme] = (isPossible && SCHEME.exec(src.slice(Math.max(0, pos - 11), pos))) || [''];
  const length = scheme ? addressLength(src, pos + '://'.length, state.delimiters) : 0;
  if (length === 0) {
    return false;
  }
  const end = pos + '://'.length + length;
  if (!isOnlyAsked) {
    state.pending = state.pending.slice(0, -scheme.length);
    const address = src.slice(pos - scheme.length, end);
    const link = state.push('link_open', 'a', 1);
    link.attrSet('href', address);
    link.info = 'auto';
    state.push('text', '', 0).content = address;
    state.push('link_close', 'a', -1);
  }
  state.pos = end;
  return true;
}

/**
 * The length of the user, host, port and path that begin at the position, without what ends a sentence or its italics.
 */
function addressLength(text: string, position: number, delimiters: StateInline['delimiters'] = []): number {
  const [user, rest] = matchAt(ADDRESS, text, position)?.slice(1) ?? ['', ''];
  const isInside = (sign: string) =>
    delimiters.findLast(({marker, open, close}) => marker === sign.charCodeAt(0) && open !== close)?.open;
  const address = rest
    .replace(WORDS_BEHIND_ADDRESS, '$1')
    .replace(SIGNS_AT_END, (signs) => (signs[0] === '*' || isInside(signs) ? ' ' : signs));
  const length = markdown.linkify.testSchemaAt(`//${address}`, 'http:', 0) - '//'.length;
  return length > 0 ? user.length + length - Number(address[length - 1] === ':') : 0;
}

function cutOversized(state: StateBlock, _startLine: number, endLine: number, isOnlyAsked: boolean): boolean {
  if (isOnlyAsked) {
    return state.tokens.length > MAX_BLOCK_TOKENS;
  }
  if (state.tokens.length <= MAX_BLOCK_TOKENS && state.level <= MAX_BLOCK_DEPTH) {
    return false;
  }
  state.push('cut', '', 0);
  state.line = endLine;
  return true;
}

function cutOverlongParagraph(state: StateInline, isOnlyAsked: boolean): boolean {
  if (isOnlyAsked || state.tokens.length <= MAX_INLINE_TOKENS) {
    return false;
  }
  state.push('cut', '', 0);
  state.pos = state.posMax;
  return true;
}

function inlineLatex(state: StateInline, isOnlyAsked: boolean): boolean {
  const match = state.src[state.pos] === '$' ? matchAt(INLINE_LATEX, state.src, state.pos) : undefined;
  if (!match || state.pos + match[0].length > state.posMax) {
    return false;
  }
  if (!isOnlyAsked) {
    state.push('latex_inline', '', 0).content = match[1];
  }
  state.pos += match[0].length;
  return true;
}

function sizedImage(state: StateInline, isOnlyAsked: boolean): boolean {
  const {src, pos: start, posMax} = state;
  const labelEnd = src.startsWith('![', start) ? markdown.helpers.parseLinkLabel(state, start + 1) : -1;
  if (labelEnd < 0 || src[labelEnd + 1] !== '(') {
    return false;
  }
  const address = markdown.helpers.parseLinkDestination(src, labelEnd + 2, posMax);
  const ending = address.ok ? matchAt(IMAGE_SIZE_ENDING, src, address.pos) : undefined;
  if (!ending || address.pos + ending[0].length > posMax || !markdown.validateLink(address.str)) {
    return false;
  }
  if (!isOnlyAsked) {
    const token = state.push('image', 'img', 0);
    token.attrSet('src', address.str);
    token.content = src.slice(start + 2, labelEnd);
    token.info = ending[1];
  }
  state.pos = address.pos + ending[0].length;
  return true;
}

function matchAt(stickyPattern: RegExp, text: string, position: number) {
  stickyPattern.lastIndex = position;
  return stickyPattern.exec(text) ?? undefined;
}
