import {latinise} from '../latinise';

/** A display name as a name for addresses: "cafe-au-lait" for "Café au lait!". May be empty. */
export function cleanUpUrlable(text: string): string {
  const plain = latinise(text)
    .replace(/[^\w\s-]/g, '')
    .toLowerCase();
  return plain
    .split(/[\s-]+/)
    .filter(Boolean)
    .join('-');
}
