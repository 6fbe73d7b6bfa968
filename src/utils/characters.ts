import {splitGraphemes as graphemesOf} from 'unicode-segmenter/grapheme';

import letters from './letters.json';

// The pieces below go between the brackets of a character class, in a pattern with the flag "u".
// Never add the flag "i" to that: together they make "\b" and "\w" take two letters outside ASCII.

/** Stands in for `\p{L}`, whose meaning depends on the age of a phone's script engine. */
export const LETTERS = letters.ranges;

/** What the name in an @-mention is made of. U+0345 is a mark whose upper case is a Greek letter. */
export const NAME_CHARACTERS = String.raw`${LETTERS}\u0345\d._\-`;

/** Latin, Greek and Cyrillic with their accents: `\b` knows only ASCII, and would find no end of "phở". */
export const IN_WORD = String.raw`\w\u00c0-\u00d6\u00d8-\u00f6\u00f8-\u024f\u0300-\u052f\u1e00-\u1fff`;

/** These stand for `\b` before and after a word, outside any brackets. */
export const WORD_START = `(?<![${IN_WORD}])`;
export const WORD_END = `(?![${IN_WORD}])`;

const NAME_CHARACTER = new RegExp(String.raw`^[${LETTERS}\p{M}\d_]$`, 'u');
const CJK = /[\u3000-\u30ff\uff00-\uff9f\u4e00-\u9faf\u3400-\u4dbf\uac00-\ud7a3]/;
const THAI = /[\u0e00-\u0e7f]/;

/** Takes one code point. A dot or a hyphen can also end a sentence or a clause. */
export function isNameCharacter(character: string): boolean {
  return NAME_CHARACTER.test(character);
}

/** Chinese, Japanese and Korean texts have no spaces between words, so word boundaries mean nothing in them. */
export function containsCjk(text: string): boolean {
  return CJK.test(text);
}

export function containsThai(text: string): boolean {
  return THAI.test(text);
}

/** Cuts a text into what a reader sees as single characters. */
export function splitGraphemes(text: string): string[] {
  return [...graphemesOf(text)];
}

/**
 * The matches of a global pattern that are not empty. `matchAll` copies its pattern at each call, which for one that
 * holds `LETTERS` takes much longer than searching a short text.
 */
export function findMatches(text: string, pattern: RegExp): RegExpExecArray[] {
  const matches: RegExpExecArray[] = [];
  pattern.lastIndex = 0;
  for (let match = pattern.exec(text); match; match = pattern.exec(text)) {
    if (match[0] === '') {
      pattern.lastIndex++;
    } else {
      matches.push(match);
    }
  }
  return matches;
}

export function escapeRegex(text: string): string {
  return text.replace(/[-/\\^$*+?.()|[\]{}]/g, '\\$&');
}

/** What a backspace key does: an emoji with its skin tone, a flag or a whole family goes at once. */
export function deleteLastGrapheme(text: string, cursorPosition: number): {text: string; cursorPosition: number} {
  const before = splitGraphemes(text.slice(0, cursorPosition)).slice(0, -1).join('');
  return {text: before + text.slice(cursorPosition), cursorPosition: before.length};
}
