import {isField} from '../../composer_input/browser_field';
import {controlsIn} from './controls';

/** The router hides the screens beneath from a screen reader, but leaves them to the Tab key. */
export function holdFocus(body: unknown) {
  if (!(body instanceof HTMLElement)) {
    return undefined;
  }
  const opener = document.activeElement;
  // Not a text field: on a touch screen that would bring up the keyboard.
  const isByKeys = !isField(opener) && Boolean(opener?.matches(':focus-visible'));
  const covered = hiddenAround(body);
  covered.forEach((screen) => (screen.inert = true));
  if (!body.contains(opener)) {
    body.tabIndex = -1;
    body.style.outline = 'none';
    const first = isByKeys ? controlsIn(body).at(0) : undefined;
    (first ?? body).focus({preventScroll: true});
  }
  return () => {
    covered.forEach((screen) => (screen.inert = false));
    if (opener instanceof HTMLElement && (isByKeys || opener instanceof HTMLButtonElement)) {
      opener.focus({preventScroll: true});
    }
  };
}

function hiddenAround({parentElement}: HTMLElement): HTMLElement[] {
  const hidden = parentElement?.querySelectorAll<HTMLElement>(':scope > [aria-hidden="true"]:not([inert])');
  return parentElement && hidden ? [...hidden, ...hiddenAround(parentElement)] : [];
}
