import {sql, type Sql} from '@/database/records/sql';
import {normalizeForSearch} from '@/utils/search_words';

/** SQLite refuses very long patterns, and no stored name is longer. */
const MAX_TERM_LENGTH = 100;

/** What counts as a letter in SQL, which cannot fold accents: the letter with each of its Vietnamese marks. */
const LETTER_FORMS = new Map([
  ['a', 'aàáạảãâầấậẩẫăằắặẳẵ'],
  ['e', 'eèéẹẻẽêềếệểễ'],
  ['i', 'iìíịỉĩ'],
  ['o', 'oòóọỏõôồốộổỗơờớợởỡ'],
  ['u', 'uùúụủũưừứựửữ'],
  ['y', 'yỳýỵỷỹ'],
  ['d', 'dđ'],
]);

/**
 * The condition that a column starts with the term (`prefixOnly`), or else that a later word of it does.
 * No row meets both, so a caller can list the better matches first.
 */
export function sqlWordPrefixMatch(column: Sql, term: string, prefixOnly = false): Sql {
  const pattern = firstCharacters(term.trim().toLowerCase().normalize('NFC')).map(globClass).join('');
  const key = sqlSearchKey(column);
  if (prefixOnly) {
    return sql`${key} GLOB ${`${pattern}*`}`;
  }
  return sql`((' ' || ${key}) GLOB ${`* ${pattern}*`} AND ${key} NOT GLOB ${`${pattern}*`})`;
}

/** A typed term for a LIKE pattern: whatever is no letter or digit stands for any one character. */
export function sanitizeLikeString(term: string): string {
  return firstCharacters(term)
    .join('')
    .replace(/[^\p{L}\p{Nd}]/gu, '_');
}

function firstCharacters(text: string): string[] {
  return Array.from(text).slice(0, MAX_TERM_LENGTH);
}

/** A letter of any script stands for itself and its plain form, in either case; a sign stands for any character. */
function globClass(character: string): string {
  if (!/[\p{L}\d]/u.test(character)) {
    return '?';
  }
  const plain = normalizeForSearch(character).normalize('NFC');
  const forms = character + (LETTER_FORMS.get(plain) ?? plain);
  return `[${forms}${forms.toUpperCase()}]`;
}

/** The column with a blank for each mark that separates words. */
function sqlSearchKey(column: Sql): Sql {
  return sql`REPLACE(REPLACE(REPLACE(REPLACE(REPLACE(IFNULL(${column}, ''), ',', ' '), '-', ' '), '.', ' '), '_', ' '), '@', ' ')`;
}
