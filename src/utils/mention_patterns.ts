import {NAME_CHARACTERS} from './characters';

/** Behind this, "@" and "~" name a page of a site, as in "https://site.example/@name". */
export const SITE = String.raw`\b(?:https?://|www\.)\S{0,200}/`;

// For the text before the cursor, while the user is typing.

/** Groups: "@" with the term, the term. */
export const AT_MENTION_REGEX = new RegExp(String.raw`\B(?=@)(?<!${SITE})(@([^@\r\n]*))$`, 'i');
export const AT_MENTION_SEARCH_REGEX = /\bfrom:\s*([^\r\n]*)$/i;

/** Groups: "~" with the term, the term. */
export const CHANNEL_MENTION_REGEX = new RegExp(String.raw`\B(?=~)(?<!${SITE})(~([^~\r\n]*))$`, 'i');
export const CHANNEL_MENTION_REGEX_DELAYED = new RegExp(String.raw`\B(?=~)(?<!${SITE})(~([^~\r\n]{2,}))$`, 'i');
export const CHANNEL_MENTION_SEARCH_REGEX = /\b(?:in|channel):\s*([^\r\n]*)$/i;

// For whole messages. These are global, and `test` or `exec` would leave a position in them for the next caller:
// use `findMatches`, `match`, `search` or `replace`.

/** Does not match after a letter or digit, as in an e-mail address, but after the underscores of an emphasis. */
const MENTION_HEAD = String.raw`(?:\B|\b_+)@`;

export const MENTIONS_REGEX = new RegExp(String.raw`${MENTION_HEAD}([${NAME_CHARACTERS}]+)(?<!\.)`, 'gu');
export const SPECIAL_MENTIONS_REGEX = new RegExp(`${MENTION_HEAD}(channel|all|here)(?![._-]*[a-z0-9])`, 'gi');

// The upper bounds and look-arounds keep a long run of marks or spaces from being tried in all its divisions.
const CODE_SPAN = /(`{1,64})([^`]|[^`][\s\S]*?[^`])\1(?!`)/;
const FENCE_OPENING = /(?<! ) *(`{3,64}(?!`)|~{3,64}(?!~))[ .]*(?![ .])(\S{1,64})? *\n/;

/** Groups 1 and 2: backticks and content of a code span. Groups 3 to 5: fence, language and content of a block. */
export const CODE_REGEX = new RegExp(
  String.raw`${CODE_SPAN.source}|${FENCE_OPENING.source}([\s\S]*?)\3 *(?:\n+|$)`,
  'g',
);
