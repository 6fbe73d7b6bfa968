import {notePressed, noteSent, noteTyped, wroteLast} from '@/utils/hands';

import {isComposing, isField, isKeyFor, takesLetters} from '../../browser_field';

/** In points of the window. */
export type PressedPlace = {x: number; y: number; width: number; height: number};

const CONTROL = 'a, button, input, textarea, [role], [tabindex]';
const MENU = '[data-menu]';
/** For anything larger, such as a message, menus open at the mouse. Beneath the element they would be too far away. */
const LARGEST_BUTTON = {width: 320, height: 72};
/** Keys that do nothing by themselves. */
const HELD_KEYS = /^(Alt|AltGraph|CapsLock|Control|Dead|Meta|Shift)$/;

let pressed: PressedPlace | undefined;
let control: Element | null = null;

/** Where a menu belongs: at what was pressed last, or for a press in a menu, where that menu was opened. */
export const pressedPlace = () => pressed;

/** The button, message or field that was pressed last. */
export const pressedControl = () => control;

export function watchHands(signal: AbortSignal): void {
  const options = {signal, capture: true};
  window.addEventListener('pointerdown', ({target, clientX: x, clientY: y}) => note(target, {x, y}), options);
  window.addEventListener('keydown', () => note(document.activeElement), options);
  window.addEventListener('pointerdown', notePressed, options);
  // For a press by a screen reader there is no other event.
  window.addEventListener('click', notePressed, options);
  window.addEventListener('keydown', takeKey, options);
}

function takeKey(event: KeyboardEvent) {
  const {key, repeat} = event;
  const focused = document.activeElement;
  const isInField = takesLetters(focused);
  if (key === 'Enter' && repeat && !isInField) {
    // An Enter that is held down would press the control that has got the focus by it.
    event.preventDefault();
    event.stopPropagation();
  } else if (isTyped(event) && (isInField || key !== ' ' || wroteLast())) {
    noteTyped();
  } else if (key === 'Enter' && endsSentence(focused) && !event.ctrlKey && !event.metaKey) {
    noteSent();
  } else if (!HELD_KEYS.test(key)) {
    notePressed();
  }
}

/**
 * Whether Enter ends a sentence, and presses nothing of the app. Its composer may have gone just before, or it is typed
 * into the panel of an extension.
 */
function endsSentence(focused: Element | null) {
  const isControl = focused instanceof HTMLElement && focused.tabIndex >= 0;
  const isWritten = takesLetters(focused) || (wroteLast() && !isControl);
  return isWritten && !(isField(focused) && focused instanceof HTMLInputElement);
}

/** Whether the key writes or deletes. Pasting counts, too. */
function isTyped(event: KeyboardEvent) {
  return (
    isComposing(event) ||
    isKeyFor('v', event) ||
    (/^(.|Backspace|Delete)$/u.test(event.key) && !event.ctrlKey && !event.metaKey)
  );
}

function note(target: EventTarget | null, mouse?: {x: number; y: number}) {
  control = target instanceof Element ? target.closest(CONTROL) : null;
  if (control && !control.closest(MENU)) {
    const {x, y, width, height} = control.getBoundingClientRect();
    const isButton = width <= LARGEST_BUTTON.width && height <= LARGEST_BUTTON.height;
    pressed = isButton ? {x, y, width, height} : {x, y, ...mouse, width: 0, height: 0};
  }
}
