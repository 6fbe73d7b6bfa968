// Our additions to markdown-it. Mentions and emoji are found later, in the remaining text: see plain_text.ts.
import MarkdownIt, {type Env, type StateBlock, type StateInline, type Token} from 'markdown-it';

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
/** Finds labels in brackets. That of a definition, which begins a line and has a colon behind it, is not captured. */
const LABELS = /^[ \t>*+.\d)-]*\[(?:\\.|[^[\]\\])+\]:|\[((?:\\.|[^[\]\\])+)\]/gms;
const UNSAFE_ADDRESS = /^(?:javascript|vbscript|file|data):/i;

const markdown = new MarkdownIt({html: true, linkify: true, maxNesting: MAX_BLOCK_DEPTH + 8}).disable('text_join');

// Addresses stay as written: the server lists the images of a post that way, and no address can pose as another.
markdown.normalizeLink = (address) => address;
markdown.normalizeLinkText = (address) => address;
// Browsers ignore spaces and control characters in a scheme, so the check ignores them too.
markdown.validateLink = (address) => !UNSAFE_ADDRESS.test(address.replace(/[^!-\uffff]/g, ''));

/** The signs before the address that is being read. One of them may have begun italics, which end behind it. */
let delimiters: StateInline['delimiters'] = [];

/** Leaves out what ends a sentence or its formatting, such as the colon of "https://site.example/a: read this". */
const webAddress = {
  validate(text: string, position: number, {re}: typeof markdown.linkify) {
    const address = matchAt(re.get_http_validator(), text, position)?.[0] ?? '';
    const opening = delimiters.filter(({open}) => open).map(({marker}) => String.fromCharCode(marker));
    return address.split('').findLastIndex((sign) => sign !== ':' && !opening.includes(sign)) + 1;
  },
};

// The library's own pattern would take "site.example?user=ann@" for the name of a user.
markdown.linkify.re.get_auth = () => /(?:[^\s@/?#()[\]<>]{1,50}@)?/;

// Without a scheme only "www." makes a link, or "main.py" and "notes.md" would be links too.
markdown.linkify
  .set({fuzzyLink: false, urlAuth: true})
  .add('//', null)
  .add('http:', webAddress)
  .add('https:', webAddress)
  .add('ftp:', webAddress)
  .add('www.', {
    validate: (text, position) => addressLength(text, position),
    normalize: (match) => {
      match.url = `http://${match.url}`;
    },
  })
  .add('tel:', {validate: (text, position) => matchAt(/\+?[\d().-]*\d/y, text, position)?.[0].length ?? 0})
  .add('tavrinelle://', {validate: (text, position) => addressLength(text, position)});

// With `alt: ['blockquote']`, the parser also runs this rule before each row of a table.
markdown.block.ruler.before('table', 'cut', cutOversized, {alt: ['blockquote']});
markdown.inline.ruler.before('text', 'cut', cutOverlongParagraph);
markdown.inline.ruler.before('linkify', 'delimiters', (state) => {
  ({delimiters} = state);
  return false;
});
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

/** A line like "[1]: https://site.example" is hidden only if the text uses its label: "[Linh]: ok" is an answer. */
function parse(text: string): Token[] {
  const env: Env = {};
  const tokens = markdown.parse(text, env);
  const {references} = env;
  const isUsed = ({1: label = ''}: string[]) => markdown.utils.normalizeReference(label) in references!;
  // Machines write comments as "[//]: # (comment)".
  if (!references || '//' in references || Array.from(text.matchAll(LABELS)).some(isUsed)) {
    return tokens;
  }
  markdown.disable('reference');
  try {
    return markdown.parse(text, {});
  } finally {
    markdown.enable('reference');
  }
}

/** One word behind the opening fence is the language. Many people begin their code there, and end it with the fence. */
export function fencedCode({info, content, markup}: Token): {literal: string; language: string} {
  const language = markdown.utils.unescapeAll(info).trim();
  const [code, ...ends] = content.split(markup);
  const literal = /\S$/.test(code) && ends.length === 1 && !ends[0].trim() ? `${code}\n` : content;
  return /[\s(){}<>=;"']/.test(language) ? {literal: `${info}\n${literal}`, language: ''} : {literal, language};
}

export function imageSizeOf(token: Token): ImageSize | undefined {
  const [width, height] = token.info.split('x').map((side) => Number(side) || undefined);
  return width || height ? {width, height} : undefined;
}

/** The length of the host, port and path that begin at the position. */
function addressLength(text: string, position: number): number {
  return Math.max(0, markdown.linkify.testSchemaAt(`//${text.slice(position)}`, 'http:', 0) - '//'.length);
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
