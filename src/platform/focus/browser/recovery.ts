import {wroteLast} from '@/utils/hands';

import {isField, isForeign} from '../../browser_field';
import {hasSelectedText} from '../../clipboard';
import {device} from '../../device';
import {controlsIn, isReachable, isScrolledAway, OUT_OF_REACH, rowOf} from './controls';

/** After this time, a screen that wants the focus in a place of its own has taken it. */
const SETTLING_MS = 50;
const BUSY = '[aria-busy="true"], :disabled';

/**
 * When the focused control goes or is covered, the focus returns to the last one that is still there: the opener of
 * what has closed, or the neighbour of a deleted row. On a new screen, it goes to the first control. A control that is
 * hidden or disabled while a request runs gets it back afterwards. Somebody who uses a finger or the mouse is left
 * alone.
 */
export function recoverLostFocus(signal: AbortSignal): void {
  let trail: HTMLElement[] = [];
  /** What the last control stands in, from the inside out. */
  let places: Element[] = [];
  let timer: ReturnType<typeof setTimeout> | undefined;

  function remember({target}: FocusEvent) {
    // The focus does not return to what was pressed with a mouse.
    if (target instanceof HTMLElement && !target.matches(':hover:not(:focus-visible)')) {
      trail = [target, ...trail.filter((control) => control !== target && control.isConnected)];
      places = placesOf(target);
    }
  }

  /** After a press on a page beside the home, the focus does not return to controls that are in sight at home. */
  function leaveHome({target}: PointerEvent) {
    const page = target instanceof Element && target.closest('[data-beside]');
    trail = page ? trail.filter((control) => page.contains(control) || !isReachable(control)) : trail;
  }

  function recover() {
    timer = undefined;
    // Whoever has selected text works with the mouse, though Ctrl+C is a key.
    const isLeft = hasSelectedText() || isForeign(document.activeElement);
    if (trail.length > 0 && !isLeft && isLost(trail[0]) && !isBusy(trail[0])) {
      // Whoever used a page beside the home goes on in the one that has covered it, and not at home.
      const wasBeside = places.some((place) => place.matches('[data-beside]'));
      const beside = [...document.querySelectorAll<HTMLElement>('[data-beside]')].find(isReachable);
      const page = (wasBeside && beside) || document.body;
      const near = trail.filter((control) => page.contains(control) && isReachable(control));
      const known = near.filter((control) => control.tabIndex >= 0 && isWelcome(control));
      const inPage = places.filter((place) => page.contains(place));
      const next = known.find((control) => !isScrolledAway(control)) ?? firstControlIn([...inPage, page]);
      (next && wroteLast() && !isField(next) ? areaAround(next) : next)?.focus({preventScroll: true});
    }
  }

  const recoverSoon = () => (timer ??= setTimeout(recover, SETTLING_MS));
  const changes = new MutationObserver(recoverSoon);
  function watch() {
    changes.observe(document.body, {
      subtree: true,
      childList: true,
      attributeFilter: ['aria-busy', 'aria-hidden', 'disabled', 'inert'],
    });
    window.addEventListener('focusout', recoverSoon);
  }
  function rest() {
    changes.disconnect();
    window.removeEventListener('focusout', recoverSoon);
    clearTimeout(timer);
    timer = undefined;
  }

  const options = {capture: true, signal};
  window.addEventListener('focusin', remember, options);
  window.addEventListener('keydown', (event) => isFromKeyboard(event) && watch(), options);
  window.addEventListener('pointerdown', rest, options);
  window.addEventListener('pointerdown', leaveHome, options);
  signal.addEventListener('abort', rest);
}

/** A field of one line drops the focus on Enter, to close a phone's keyboard. This counts as lost, too. */
function isLost(last: HTMLElement) {
  const wasDropped = last instanceof HTMLInputElement && document.activeElement === document.body;
  return !isReachable(last) || (wasDropped && document.hasFocus());
}

/** Whether the control or the part of the page around it only waits for an answer, and nothing has covered it since. */
function isBusy(control: HTMLElement) {
  return control.isConnected && control.closest(BUSY) !== null && !control.closest(OUT_OF_REACH);
}

function placesOf({parentElement}: Element): Element[] {
  return parentElement ? [parentElement, ...placesOf(parentElement)] : [];
}

/** The first control in the innermost place that has any. */
function firstControlIn([place, ...others]: Element[]): HTMLElement | undefined {
  const controls = place.isConnected
    ? controlsIn(place).filter((control) => isWelcome(control) && !isScrolledAway(control))
    : [];
  return controls.find(isField) ?? controls[0] ?? (others.length > 0 ? firstControlIn(others) : undefined);
}

/**
 * The area around a control, from which Tab goes on. If the control had the focus, the next space of somebody who
 * writes would press it.
 */
function areaAround(control: HTMLElement): HTMLElement | null {
  const area = rowOf(control).parentElement;
  if (area) {
    area.tabIndex = -1;
    area.style.outline = 'none';
  }
  return area;
}

/** On a touch screen, focusing a field would open the keyboard. */
function isWelcome(control: HTMLElement) {
  return !isField(control) || device.hasMouse();
}

/** Excludes the Escape that stands for the browser's Back, and keys of a touch screen's keyboard. */
function isFromKeyboard(event: KeyboardEvent) {
  return event.isTrusted && (device.hasMouse() || !isField(event.target));
}
