import {containsCjk} from './characters';

/** Letters that Unicode does not take apart into a plain one and its mark. */
const STROKED_LETTERS: Record<string, string> = {đ: 'd', ħ: 'h', ı: 'i', ł: 'l', ø: 'o', ŧ: 't'};

/** Lower case and without accents: "dang" for "Đặng", "lodz" for "Łódź". */
export function normalizeForSearch(text: string): string {
  return text
    .toLowerCase()
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .replace(/[đħıłøŧ]/g, (letter) => STROKED_LETTERS[letter]);
}

/** The Latin letters with marks, as ranges of code points. */
const MARKED_LETTERS = [
  [0xe0, 0x24f],
  [0x1e00, 0x1eff],
];

let letterForms: Map<string, string> | undefined;

/** Maps each plain letter to itself and its marked forms. */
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

/** The letter without marks and with every mark, in both cases. For patterns, which do not know that "é" is an "e". */
export function formsOfLetter(letter: string): string {
  const plain = normalizeForSearch(letter).normalize('NFC');
  const forms = letter + (getLetterForms().get(plain) ?? plain);
  return forms + forms.toUpperCase();
}

/**
 * The two words that one may stand for: written without a space, the name "李伟" is "伟 李" in another country. Each has to
 * start a word, or 開発 would also be in 展開と発注.
 */
export function splitsOf(word: string): string[][] {
  // Without this, a Korean letter would be taken apart, too.
  const whole = word.normalize('NFC');
  const places = containsCjk(whole) ? [1, 2, 3].filter((place) => place < whole.length) : [];
  return places.map((place) => [whole.slice(0, place), whole.slice(place)]);
}

/** The words of a search. They can match in any order, since some countries put the family name first. */
function searchWords(term: string): string[] {
  return normalizeForSearch(term)
    .split(/\s+/)
    .filter((word) => word);
}

/** Whether there is a value in which each word of the term starts a word. A blank term matches everything. */
export function matchesWordPrefix(values: readonly (string | null | undefined)[], term: string): boolean {
  return matchesWords(values, term, startsWord);
}

/** Whether there is a value that contains each word of the term, even if only within another word. */
export function containsWords(values: readonly (string | null | undefined)[], term: string): boolean {
  return matchesWords(values, term, (text, word) => text.includes(word));
}

function matchesWords(
  values: readonly (string | null | undefined)[],
  term: string,
  matches: (text: string, word: string) => boolean,
): boolean {
  const words = searchWords(term);
  return (
    words.length === 0 ||
    values.some((value) => {
      const text = normalizeForSearch(value ?? '');
      const startAWord = (parts: string[]) => parts.every((part) => startsWord(text, part.normalize('NFD')));
      return words.every((word) => matches(text, word) || splitsOf(word).some(startAWord));
    })
  );
}

function startsWord(text: string, word: string): boolean {
  for (let at = text.indexOf(word); at >= 0; at = text.indexOf(word, at + 1)) {
    if (!/[\p{L}\p{N}]/u.test(text.charAt(at - 1))) {
      return true;
    }
  }
  return false;
}
