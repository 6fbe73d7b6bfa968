const COMPOSING_KEY_CODE = 229;

export function isField(target: EventTarget | null): target is HTMLTextAreaElement | HTMLInputElement {
  // A switch is an `input`, too, and a space presses it.
  return target instanceof HTMLTextAreaElement || (target instanceof HTMLInputElement && target.type !== 'checkbox');
}

/** Whether letters go into the element: into a field, or into what catches them while a conversation opens. */
export function takesLetters(element: Element | null): boolean {
  return element instanceof HTMLElement && (element.isContentEditable || isField(element));
}

/** Whether the key belongs to an input method that is putting a word together. */
export function isComposing(event: KeyboardEvent): boolean {
  return event.isComposing || event.keyCode === COMPOSING_KEY_CODE;
}

/** Whether the key is the one for the letter. A keyboard for another script writes its own letter there. */
export function isKeyFor(letter: string, {key, code}: KeyboardEvent): boolean {
  return /^[a-z]$/i.test(key) ? key.toLowerCase() === letter : code === `Key${letter.toUpperCase()}`;
}

/** Without the picture of the copied text that spreadsheets and the like add. */
export function pastedFiles({clipboardData}: ClipboardEvent): File[] {
  const html = clipboardData?.getData('text/html');
  const isText = html && !/<img\b/i.test(html) && clipboardData?.getData('text/plain').trim();
  return isText ? [] : [...(clipboardData?.files ?? [])];
}
