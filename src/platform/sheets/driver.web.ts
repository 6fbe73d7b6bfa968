import type {SheetsDriver} from '.';

export const driver: SheetsDriver = {adaptSheet, holdFocus};

const DRAG_DISTANCE = 10;

function adaptSheet(body: unknown, expand: () => void) {
  if (!(body instanceof HTMLElement)) {
    return undefined;
  }
  // A list in a sheet scrolls only at the sheet's full height, and a wheel does not drag it there.
  body.addEventListener('wheel', ({deltaY}) => deltaY > 0 && expand(), {passive: true});
  dropClicksOfDrags(body);
  return holdFocus(body);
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

/** The router hides the screens beneath from a screen reader, but leaves them to the Tab key. */
function holdFocus(body: unknown) {
  if (!(body instanceof HTMLElement)) {
    return undefined;
  }
  const opener = document.activeElement;
  // Not a text field: on a touch screen that would bring up the keyboard.
  const wantsItBack = opener instanceof HTMLButtonElement || opener?.matches(':focus-visible:not(input, textarea)');
  const covered = hiddenAround(body);
  covered.forEach((screen) => (screen.inert = true));
  if (!body.contains(opener)) {
    body.tabIndex = -1;
    body.style.outline = 'none';
    body.focus({preventScroll: true});
  }
  return () => {
    covered.forEach((screen) => (screen.inert = false));
    if (wantsItBack && opener instanceof HTMLElement) {
      opener.focus({preventScroll: true});
    }
  };
}

function hiddenAround({parentElement}: HTMLElement): HTMLElement[] {
  const hidden = parentElement?.querySelectorAll<HTMLElement>(':scope > [aria-hidden="true"]:not([inert])');
  return parentElement && hidden ? [...hidden, ...hiddenAround(parentElement)] : [];
}
