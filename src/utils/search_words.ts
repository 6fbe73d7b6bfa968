/** Lower case and without accents: "dang" for "Đặng". */
export function normalizeForSearch(text: string): string {
  return text
    .toLowerCase()
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .replaceAll('đ', 'd');
}

/** Whether the term starts a word in one of the values. A blank term matches everything. */
export function matchesWordPrefix(values: readonly (string | null | undefined)[], term: string): boolean {
  const wanted = normalizeForSearch(term.trim());
  return !wanted || values.some((value) => value && startsWord(normalizeForSearch(value), wanted));
}

function startsWord(text: string, term: string): boolean {
  for (let at = text.indexOf(term); at >= 0; at = text.indexOf(term, at + 1)) {
    if (!/[\p{L}\p{N}]/u.test(text.charAt(at - 1))) {
      return true;
    }
  }
  return false;
}
