import {Test} from '@/database/records/conditions';
import {joinSql, sql, type Sql} from '@/database/records/sql';
import {normalizeForSearch} from '@/utils/search_words';

/** SQLite refuses very long patterns, and no stored name is longer. */
const MAX_TERM_LENGTH = 100;

/** The Latin letters with marks, as ranges of code points. */
const MARKED_LETTERS = [
  [0xe0, 0x24f],
  [0x1e00, 0x1eff],
];

let letterForms: Map<string, string> | undefined;

/** Maps each plain letter to itself and its marked forms: SQLite does not know that "é" is a kind of "e". */
function getLetterForms() {
  return (letterForms ??= collectLetterForms());
}

function collectLetterForms() {
  const forms = new Map<string, string>();
  for (const [first, last] of MARKED_LETTERS) {
    for (let code = first; code <= last; code++) {
      const letter = String.fromCharCode(code);
      const plain = normalizeForSearch(letter);
      if (letter === letter.toLowerCase() && plain !== letter) {
        forms.set(plain, (forms.get(plain) ?? plain) + letter);
      }
    }
  }
  return forms;
}

/**
 * The condition that a column starts with the term (`prefixOnly`), or else that each word of the term starts a word of
 * the column. No row meets both, so a caller can list the better matches first.
 */
export function sqlWordPrefixMatch(column: Sql, term: string, prefixOnly = false): Sql {
  const key = sqlSearchKey(column);
  const isAtStart = sql`${key} GLOB ${`${globPattern(term.trim())}*`}`;
  if (prefixOnly) {
    return isAtStart;
  }
  const startsWord = (word: string) => sql`(' ' || ${key}) GLOB ${`* ${globPattern(word)}*`}`;
  return sql`(${everyWord(term, startsWord)} AND NOT ${isAtStart})`;
}

/** The condition that each word of the term stands in a column, if only within another word. */
export function containing(term: string): Test<string> {
  return new Test((column) => everyWord(term, (word) => sql`${column} GLOB ${`*${globPattern(word)}*`}`));
}

/** The words may stand in any order: a family name comes first in one country and last in another. */
function everyWord(term: string, condition: (word: string) => Sql): Sql {
  const words = term.slice(0, MAX_TERM_LENGTH).trim().split(/\s+/);
  return sql`(${joinSql(words.map(condition), ' AND ')})`;
}

function globPattern(term: string): string {
  const characters = Array.from(term.toLowerCase().normalize('NFC'));
  return characters.slice(0, MAX_TERM_LENGTH).map(globClass).join('');
}

/** A letter of any script matches itself and its plain form, in either case. Any other sign matches every character. */
function globClass(character: string): string {
  if (!/[\p{L}\p{Nd}]/u.test(character)) {
    return '?';
  }
  const plain = normalizeForSearch(character).normalize('NFC');
  const forms = character + (getLetterForms().get(plain) ?? plain);
  return `[${forms}${forms.toUpperCase()}]`;
}

/** The column with a blank in place of each sign that separates words. */
function sqlSearchKey(column: Sql): Sql {
  return sql`REPLACE(REPLACE(REPLACE(REPLACE(REPLACE(IFNULL(${column}, ''), ',', ' '), '-', ' '), '.', ' '), '_', ' '), '@', ' ')`;
}
