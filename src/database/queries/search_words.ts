import {Test} from '@/database/records/conditions';
import {joinSql, sql, type Sql} from '@/database/records/sql';
import {formsOfLetter, splitsOf} from '@/utils/search_words';

/** SQLite refuses very long patterns, and no stored name is longer. */
const MAX_TERM_LENGTH = 100;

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
  return sql`(${everyWord(column, term, startingWord(column))} AND NOT ${isAtStart})`;
}

/** The condition that each word of the term stands in a column, even if only within another word. */
export function containing(term: string): Test<string> {
  return new Test((column) => everyWord(column, term, (word) => sql`${column} GLOB ${`*${globPattern(word)}*`}`));
}

/** The words may stand in any order: a family name comes first in one country and last in another. */
function everyWord(column: Sql, term: string, condition: (word: string) => Sql): Sql {
  const words = term.slice(0, MAX_TERM_LENGTH).trim().split(/\s+/);
  const inTwo = (word: string) => splitsOf(word).map((parts) => joinSql(parts.map(startingWord(column)), ' AND '));
  const isThere = (word: string) => sql`(${joinSql([condition(word), ...inTwo(word)], ' OR ')})`;
  return sql`(${joinSql(words.map(isThere), ' AND ')})`;
}

function startingWord(column: Sql) {
  return (word: string) => sql`(' ' || ${sqlSearchKey(column)}) GLOB ${`* ${globPattern(word)}*`}`;
}

function globPattern(term: string): string {
  const characters = Array.from(term.toLowerCase().normalize('NFC'));
  return characters.slice(0, MAX_TERM_LENGTH).map(globClass).join('');
}

/** A letter of any script matches itself and its plain form, in either case, and "+" or "#" itself. */
function globClass(character: string): string {
  if (/[\p{L}\p{Nd}]/u.test(character)) {
    return `[${formsOfLetter(character)}]`;
  }
  // "?" stands for any other character: it can be a space in the name, have two forms, or mean something in a pattern.
  return /[\p{S}#&/%!]/u.test(character) && character !== '^' ? `[${character}]` : '?';
}

/** The column with a space in place of each sign that separates words. */
function sqlSearchKey(column: Sql): Sql {
  return sql`REPLACE(REPLACE(REPLACE(REPLACE(REPLACE(IFNULL(${column}, ''), ',', ' '), '-', ' '), '.', ' '), '_', ' '), '@', ' ')`;
}
