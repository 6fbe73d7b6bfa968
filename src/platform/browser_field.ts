const COMPOSING_KEY_CODE = 229;
/** The app's screens, its dialogs, and what catches letters while a conversation opens. */
const OWN = '#root, [aria-modal="true"], body > [role="textbox"]';

export function isField(target: EventTarget | null): target is HTMLTextAreaElement | HTMLInputElement {
  // A switch is an `input`, too, and a space presses it.
  return target instanceof HTMLTextAreaElement || (target instanceof HTMLInputElement && target.type !== 'checkbox');
}

/** Whether letters go into the element: into a field, or into what catches them while a conversation opens. */
export function takesLetters(target: EventTarget | null): boolean {
  return target instanceof HTMLElement && (target.isContentEditable || isField(target) || isForeign(target));
}

/**
 * Whether the element belongs to something with which users have extended their browser, such as a dictionary or an assistant.
 * It may only stand for a field of that: a page does not see what has the focus in a frame or a shadow tree.
 */
export function isForeign(target: EventTarget | null): boolean {
  const isElement = target instanceof HTMLElement && target !== document.body;
  return isElement && (target.shadowRoot !== null || !target.closest(OWN));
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
