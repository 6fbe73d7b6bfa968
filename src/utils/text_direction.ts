import {languageOf} from './locale';

const RIGHT_TO_LEFT_LETTER = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc]/;
const RIGHT_TO_LEFT_LANGUAGES = ['fa'];

/** Whether the text has Arabic or Hebrew letters. */
export function isRightToLeft(text: string): boolean {
  return RIGHT_TO_LEFT_LETTER.test(text);
}

/** Keeps a name's direction from affecting the words and numbers beside it. */
export function isolated(name: string): string {
  return `\u2068${name}\u2069`;
}

/** The first letter of a text decides its direction. If that letter may belong to a name, put this mark before it. */
export function directionMarkOf(locale: string): string {
  return RIGHT_TO_LEFT_LANGUAGES.includes(languageOf(locale)) ? '\u200f' : '\u200e';
}
