import {containsCjk, containsThai, escapeRegex, IN_WORD, LETTERS, WORD_END, WORD_START} from './characters';
import {logError} from './log';
import {formsOfLetter} from './search_words';

/** The pattern is global. Its first group is what has to come before the term, the second is the term. */
export type SearchPattern = {pattern: RegExp; term: string};

const MODIFIER = '(?:in|from|channel|on|before|after):';

/** What can come next in a search text, with a function that gives its terms. The first match is used. */
const PIECES: [RegExp, (match: RegExpExecArray) => string[]][] = [
  [/^"([^"]*)"/, ([, phrase]) => [phrase]],
  [new RegExp(String.raw`^-?${MODIFIER} ?\S+`), () => []],
  [/^@[a-z0-9._-]+\b/, ([mention]) => [mention]],
  [new RegExp(String.raw`^.+?(?=\b${MODIFIER}|\B-${MODIFIER}|"|$)`), ([words]) => words.split(/[ <>+()~@]/)],
];

const LEADING_PUNCTUATION = new RegExp(String.raw`^[^${LETTERS}\d\s#]+`, 'u');
const TRAILING_PUNCTUATION = new RegExp(String.raw`[^${LETTERS}\d\s]+$`, 'u');

/** The terms to highlight in the results of a search, or nothing when the text cannot be taken apart. */
export function parseSearchTerms(searchText: string): string[] | undefined {
  const terms: string[] = [];
  for (let rest = searchText; rest !== '';) {
    const piece = firstPieceOf(rest);
    if (!piece) {
      // Does not log the text, because searches are as private as messages.
      logError('The search text cannot be taken apart: it has a line break outside quotes');
      return undefined;
    }
    terms.push(...piece.terms.filter(Boolean));
    rest = rest.slice(piece.length);
  }
  return terms.map(trimPunctuation);
}

export function convertSearchTermToRegex(term: string): SearchPattern {
  return {pattern: new RegExp(patternSourceOf(term), 'gi'), term};
}

function firstPieceOf(text: string) {
  for (const [pattern, termsOf] of PIECES) {
    const match = pattern.exec(text);
    if (match) {
      return {terms: termsOf(match), length: match[0].length};
    }
  }
  return undefined;
}

function trimPunctuation(term: string): string {
  const trimmed = term.replace(LEADING_PUNCTUATION, '');
  return trimmed.endsWith('*') ? trimmed : trimmed.replace(TRAILING_PUNCTUATION, '');
}

function patternSourceOf(term: string): string {
  if (containsCjk(term) || containsThai(term)) {
    return `()(${escapeRegex(term.replaceAll('*', ''))})`;
  }
  if (/\S\*$/.test(term)) {
    return `${WORD_START}()(${withAnyMarks(term.slice(0, -1))})`;
  }
  const before = /^[@#]/.test(term) ? `([^${IN_WORD}]|^)` : `${WORD_START}()`;
  return `${before}(${withAnyMarks(term)})${WORD_END}`;
}

/** Servers find "Đặng" by "dang", and "Dang" by "đặng". In a text, a mark may also stand behind its letter. */
function withAnyMarks(term: string): string {
  return escapeRegex(term.normalize('NFC')).replace(
    /[a-z\u00c0-\u024f\u1e00-\u1eff]/gi,
    (letter) => String.raw`[${formsOfLetter(letter)}][\u0300-\u036f]*`,
  );
}
