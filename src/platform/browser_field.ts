const COMPOSING_KEY_CODE = 229;
/** What catches letters while a conversation opens. */
export const HIDDEN_FIELD = 'body > [role="textbox"]';
/**
 * The app's elements that React has not drawn. A browser that translates the page puts the words into `font` elements.
 */
const UNDRAWN = `body, font, ${HIDDEN_FIELD}`;
/** React keeps a property of this name on all that it has drawn, as long as that is there. */
const DRAWN = '__reactFiber$';

/** Whether the element is a text field of the app. */
export function isField(target: EventTarget | null): target is HTMLTextAreaElement | HTMLInputElement {
  // A switch is an `input`, too, and a space presses it.
  const isText =
    target instanceof HTMLTextAreaElement || (target instanceof HTMLInputElement && target.type !== 'checkbox');
  return isText && !isForeign(target);
}

/** Whether keys stay with what has the focus: all but the app's own controls and messages, in which nobody types. */
export function takesLetters(target: EventTarget | null): boolean {
  return target instanceof HTMLElement && (target.isContentEditable || isField(target) || isForeign(target));
}

/**
 * Whether the element is not the app's. Extensions of the browser add some, such as the panel of a dictionary, also
 * amid ours. A page cannot see whether somebody types there: of a field in a shadow tree it knows only the element
 * around that.
 */
export function isForeign(target: EventTarget | null): boolean {
  return (
    target instanceof HTMLElement &&
    target.isConnected &&
    !target.matches(UNDRAWN) &&
    !Object.keys(target).some((key) => key.startsWith(DRAWN))
  );
}

/** Whether the key belongs to an input method that is putting a word together. */
export function isComposing(event: KeyboardEvent): boolean {
  return event.isComposing || event.keyCode === COMPOSING_KEY_CODE;
}

/** Whether the key is the one for the letter. A keyboard for another script writes its own letter there. */
export function isKeyFor(letter: string, {key, code}: KeyboardEvent): boolean {
  return /^[a-z]$/i.test(key) ? key.toLowerCase() === letter : code === `Key${letter.toUpperCase()}`;
}

/** The pasted files, without the picture of copied text that spreadsheets and the like add. */
export function pastedFiles({clipboardData}: ClipboardEvent): File[] {
  const html = clipboardData?.getData('text/html');
  const isText = html && !/<img\b/i.test(html) && clipboardData?.getData('text/plain').trim();
  return isText ? [] : [...(clipboardData?.files ?? [])];
}
