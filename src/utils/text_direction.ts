import {languageOf} from './locale';

const RIGHT_TO_LEFT_LETTER = /[\u0590-\u08ff\ufb1d-\ufdff\ufe70-\ufefc]/;
const RIGHT_TO_LEFT_LANGUAGES = ['fa'];

/** Whether it has Arabic or Hebrew letters. */
export function isRightToLeft(text: string): boolean {
  return RIGHT_TO_LEFT_LETTER.test(text);
}

/** A name that keeps its direction to itself: else it would take the words and numbers beside it along. */
export function isolated(name: string): string {
  return `\u2068${name}\u2069`;
}

/** The first letter decides the direction of a whole text. Where that may be a name's, this mark of the language goes first. */
export function directionMarkOf(locale: string): string {
  return RIGHT_TO_LEFT_LANGUAGES.includes(languageOf(locale)) ? '\u200f' : '\u200e';
}

/** For the piece of a text that holds an isolated name: a browser passes it over when it looks for the first letter. */
export const OWN_DIRECTION = {dir: 'auto'} as const;
