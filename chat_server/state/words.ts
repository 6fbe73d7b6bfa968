/** Without case and accents, so that "nguyen" finds "Nguyễn". */
export function fold(text: string): string {
  return text.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase().replaceAll('đ', 'd');
}

/** Whether each word of the term occurs in one of the names. */
export function matchesTerm(term: string, ...names: string[]): boolean {
  const all = fold(names.join(' '));
  return fold(term)
    .split(/\s+/)
    .every((word) => all.includes(word.replace(/^[@~]/, '')));
}
