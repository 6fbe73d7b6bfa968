import {Test} from '@/database/records/conditions';
import {sql, type Sql} from '@/database/records/sql';
import {normalizeForSearch} from '@/utils/search_words';

/** SQLite refuses very long patterns, and no stored name is longer. */
const MAX_TERM_LENGTH = 100;

/** The Latin letters with marks, as ranges of code points. */
const MARKED_LETTERS = [
  [0xe0, 0x24f],
  [0x1e00, 0x1eff],
];

let letterForms: Map<string, string> | undefined;

/** What counts as a letter in SQL, which folds neither accents nor the case of marked letters: all of its forms. */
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
 * The condition that a column starts with the term (`prefixOnly`), or else that a later word of it does.
 * No row meets both, so a caller can list the better matches first.
 */
export function sqlWordPrefixMatch(column: Sql, term: string, prefixOnly = false): Sql {
  const pattern = globPattern(term.trim());
  const key = sqlSearchKey(column);
  if (prefixOnly) {
    return sql`${key} GLOB ${`${pattern}*`}`;
  }
  return sql`((' ' || ${key}) GLOB ${`* ${pattern}*`} AND ${key} NOT GLOB ${`${pattern}*`})`;
}

/** The condition that the term stands anywhere in a column. */
export function containing(term: string): Test<string> {
  const pattern = `*${globPattern(term)}*`;
  return new Test((column) => sql`${column} GLOB ${pattern}`);
}

function globPattern(term: string): string {
  const characters = Array.from(term.toLowerCase().normalize('NFC'));
  return characters.slice(0, MAX_TERM_LENGTH).map(globClass).join('');
}

/** A letter of any script stands for itself and its plain form, in either case; a sign stands for any character. */
function globClass(character: string): string {
  if (!/[\p{L}\p{Nd}]/u.test(character)) {
    return '?';
  }
  const plain = normalizeForSearch(character).normalize('NFC');
  const forms = character + (getLetterForms().get(plain) ?? plain);
  return `[${forms}${forms.toUpperCase()}]`;
}

/** The column with a blank for each mark that separates words. */
function sqlSearchKey(column: Sql): Sql {
  return sql`REPLACE(REPLACE(REPLACE(REPLACE(REPLACE(IFNULL(${column}, ''), ',', ' '), '-', ' '), '.', ' '), '_', ' '), '@', ' ')`;
}
