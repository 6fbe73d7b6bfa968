import {formattingLocale} from './locale';

const collators = new Map<string, Intl.Collator>();

/** Kept for each locale and mode: making one is slow, and lists are sorted anew with every post. */
export function getCollator(locale: string, {numeric = false} = {}): Intl.Collator {
  const key = `${locale} ${numeric}`;
  const collator = collators.get(key) ?? new Intl.Collator(formattingLocale(locale), {numeric});
  collators.set(key, collator);
  return collator;
}

/** The order of names: without regard to case, and "Room 2" before "Room 10". */
export function compareNames(locale: string, a: string, b: string): number {
  return getCollator(locale, {numeric: true}).compare(a.toLowerCase(), b.toLowerCase());
}
