export function isEmail(text: string): boolean {
  return /^[^\s@]+@[^\s@]+$/.test(text);
}

export function toTitleCase(text: string): string {
  return text.replace(/\w\S*/g, (word) => word[0].toUpperCase() + word.slice(1).toLowerCase());
}

/** The text with spaces at which no line breaks. */
export function nonBreakingString(text: string): string {
  return text.replaceAll(' ', '\u00a0');
}

/**
 * A name as it is shown: without marks that reverse the text after them, so that "gnp.exe" would look like "exe.png",
 * and with each accent in its letter, as it is typed and as our fonts have it.
 */
export function readableName(text: string): string {
  return text.replace(/[\u202a-\u202e\u2066-\u2069]/g, '').normalize('NFC');
}

/** The first `length` code units, or one fewer where the cut would split a character. */
export function cutText(text: string, length: number): string {
  return text.length > length ? text.slice(0, length).replace(/[\ud800-\udbff]$/, '') : text;
}

export function shortenText(text: string, length: number): string {
  return text.length > length ? `${cutText(text, length)}...` : text;
}
