import {HIDDEN_FIELD, isComposing, pastedFiles} from '../browser_field';

const MOVING_KEYS = /^(Arrow|Page|Tab|Home|End)/;
export const SCREEN_READER_FOLLOWS_MS = 1000;
/** After a line break at the end, browsers keep a second one. */
const LAST_BREAK = /\n$/;

/**
 * Takes letters and pasted files while the composer that they are meant for is not there yet. `opener` is what was
 * pressed: a screen reader says its name.
 */
export function openHiddenField(opener: Element | null) {
  // An editable element, so that input methods work in it too.
  const element = document.createElement('div');
  element.contentEditable = 'plaintext-only';
  element.role = 'textbox';
  element.translate = false;
  // Where the field above a list has the focus, its chosen row was pressed. A field has no role, so it is named here:
  // the next element around it with a role may be a whole page.
  const pressed = opener?.ariaActiveDescendantElement ?? opener?.closest('input, textarea, [role]');
  // A message is not named again: it has just been read out, and can be long.
  element.ariaLabel = pressed?.role === 'article' ? '' : (pressed?.ariaLabel ?? pressed?.textContent ?? document.title);
  const style = {position: 'fixed', top: '0', width: '1px', height: '1px', opacity: '0', whiteSpace: 'pre'};
  Object.assign(element.style, style);
  /** Texts that their writer has ended with Enter. */
  const messages: string[] = [];
  const files: File[] = [];
  let composes = false;
  let typedAt = 0;
  // Some browsers keep a line break as an element, of which `textContent` knows nothing.
  const readText = () => element.innerText.replace(LAST_BREAK, '');
  const hasContent = () => element.textContent !== '' || messages.length > 0 || files.length > 0;

  element.addEventListener('compositionstart', () => (composes = true));
  element.addEventListener('compositionend', () => (composes = false));
  element.addEventListener('input', () => (typedAt = Date.now()));
  element.addEventListener('paste', (event) => files.push(...pastedFiles(event)));
  element.addEventListener('keydown', (event) => {
    const {key, shiftKey, repeat} = event;
    if (isComposing(event)) {
      return;
    }
    if (key === 'Enter' && !shiftKey) {
      event.preventDefault();
      // The Enter that has opened the place may still be down.
      if (!repeat && readText().trim()) {
        messages.push(readText());
        element.textContent = '';
      }
    } else if (MOVING_KEYS.test(key)) {
      // These keys may only move the caret. If they moved the focus, the rest of the sentence would be lost.
      event.stopPropagation();
      if (key === 'Tab') {
        event.preventDefault();
      }
    }
  });
  document.body.append(element);

  return {
    element,
    messages,
    files,
    /** Safari forgets where the caret was when the focus goes elsewhere for a moment. */
    focus() {
      if (document.activeElement !== element) {
        element.focus({preventScroll: true});
        getSelection()?.selectAllChildren(element);
        getSelection()?.collapseToEnd();
      }
    },
    hasContent,
    isComposing: () => composes,
    /** Shows the hidden field over the real one, since a word that an input method is putting together cannot move. */
    showOver(field: HTMLElement) {
      const {x, y, width, height} = field.getBoundingClientRect();
      const {font, color, padding} = getComputedStyle(field);
      const place = {left: `${x}px`, top: `${y}px`, width: `${width}px`, height: `${height}px`};
      const look = {font, color, padding, background: backgroundOf(field), opacity: '1'};
      Object.assign(element.style, {...place, ...look, outline: 'none', boxSizing: 'border-box'});
    },
    /** When the last letter came. */
    typedAt: () => typedAt,
    /** Gives up the focus, and returns what was typed and not sent. */
    close: () => {
      const text = [...messages, readText()].join('\n');
      element.blur();
      element.contentEditable = 'false';
      element.textContent = '';
      element.style.clipPath = 'inset(50%)';
      // A screen reader loses track of the focus if the element that it comes from is gone too soon.
      setTimeout(() => element.remove(), SCREEN_READER_FOLLOWS_MS);
      return text;
    },
  };
}

/** True also for a while after the field was closed. */
export function hiddenFieldIsThere(): boolean {
  return document.querySelector(HIDDEN_FIELD) !== null;
}

function backgroundOf(element: HTMLElement): string {
  const {backgroundColor} = getComputedStyle(element);
  const isClear = backgroundColor.endsWith(', 0)');
  return isClear && element.parentElement ? backgroundOf(element.parentElement) : backgroundColor;
}
