/** In points of the window. */
export type PressedPlace = {x: number; y: number; width: number; height: number};

const CONTROL = 'a, button, input, textarea, [role], [tabindex]';
const MENU = '[data-menu]';
/** For anything larger, such as a message, menus open at the mouse. Beneath the element they would be too far away. */
const LARGEST_BUTTON = {width: 320, height: 72};

let pressed: PressedPlace | undefined;

/** Where a menu belongs: at what was pressed last, or for a press in a menu, where that one was opened. */
export const pressedPlace = () => pressed;

export function notePresses(signal: AbortSignal): void {
  const options = {signal, capture: true};
  window.addEventListener('pointerdown', ({target, clientX: x, clientY: y}) => note(target, {x, y}), options);
  window.addEventListener('keydown', () => note(document.activeElement), options);
}

function note(target: EventTarget | null, mouse?: {x: number; y: number}) {
  const control = target instanceof Element ? target.closest(CONTROL) : null;
  if (control && !control.closest(MENU)) {
    const {x, y, width, height} = control.getBoundingClientRect();
    const isButton = width <= LARGEST_BUTTON.width && height <= LARGEST_BUTTON.height;
    pressed = isButton ? {x, y, width, height} : {x, y, ...mouse, width: 0, height: 0};
  }
}
