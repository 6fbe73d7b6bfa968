import type {SheetsDriver} from '.';
import {holdFocus, titleIn} from '../focus/browser/panels';
import {pressedPlace} from '../focus/browser/pressed';

export const driver: SheetsDriver = {adaptSheet, pressedPlace};

const DRAG_DISTANCE = 10;
const MOVING_KEYS = /^(Tab|ArrowDown|ArrowUp|PageDown|End)$/;

function adaptSheet(body: unknown, expand: () => void) {
  if (!(body instanceof HTMLElement)) {
    return undefined;
  }
  body.dataset.menu = '';
  // A list in a sheet scrolls only at the sheet's full height, and a wheel does not drag it there.
  body.addEventListener('wheel', ({deltaY}) => deltaY > 0 && expand(), {passive: true});
  body.addEventListener('keyup', ({key}) => MOVING_KEYS.test(key) && isFocusBelowWindow() && expand());
  dropClicksOfDrags(body);
  clipAround(body);
  // A screen reader says the name when a control inside gets the focus, so it must be set before.
  body.ariaLabel = titleIn(body)?.textContent || body.ariaLabel;
  return holdFocus(body);
}

/**
 * Cuts off the boxes around a sheet, which the library makes higher than what shows of it. A browser scrolls even
 * hidden parts to a row that gets the focus, and the sheet would stay cut off at its top.
 */
function clipAround({parentElement: box}: HTMLElement) {
  if (box) {
    if (box.style.overflow === 'hidden') {
      box.style.overflow = 'clip';
    }
    clipAround(box);
  }
}

function isFocusBelowWindow() {
  return (document.activeElement?.getBoundingClientRect().bottom ?? 0) > innerHeight;
}

/** The row under the mouse moves with the sheet, so a drag would end in a click on it. */
function dropClicksOfDrags(body: HTMLElement) {
  let startY = 0;
  body.addEventListener('pointerdown', ({clientY}) => (startY = clientY), {capture: true});
  body.addEventListener(
    'click',
    (event) => {
      const isByPointer = event.detail > 0;
      if (isByPointer && Math.abs(event.clientY - startY) > DRAG_DISTANCE) {
        event.stopPropagation();
      }
    },
    {capture: true},
  );
}
