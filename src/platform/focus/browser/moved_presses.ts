const CONTROL = 'a, button, [role], [tabindex]';
/** A hand on the mouse is never quite still. */
const STILL_PX = 4;

type Press = {control: Element; place: string; x: number; y: number};

/**
 * Gives a click to the control on which the button went down, though a new message has moved it before the release.
 * The browser would give it to whatever lies around both places, which is often the message.
 */
export function followMovedControls(signal: AbortSignal): void {
  const options = {signal, capture: true};
  let press: Press | undefined;

  window.addEventListener(
    'pointerdown',
    ({target, clientX: x, clientY: y}) => {
      const control = target instanceof Element ? target.closest(CONTROL) : null;
      press = control ? {control, place: placeOf(control), x, y} : undefined;
    },
    options,
  );
  window.addEventListener(
    'click',
    (event) => {
      const begun = press;
      press = undefined;
      // A click by the keyboard or by a script has no detail.
      if (event.detail > 0 && begun && hasMovedAway(begun, event)) {
        event.preventDefault();
        event.stopImmediatePropagation();
        begun.control.dispatchEvent(new MouseEvent('click', {bubbles: true, cancelable: true}));
      }
    },
    options,
  );
}

function hasMovedAway({control, place, x, y}: Press, {target, clientX, clientY}: MouseEvent): boolean {
  return (
    control.isConnected &&
    !(target instanceof Node && control.contains(target)) &&
    Math.hypot(clientX - x, clientY - y) <= STILL_PX &&
    placeOf(control) !== place
  );
}

function placeOf(control: Element): string {
  const {x, y} = control.getBoundingClientRect();
  return `${x},${y}`;
}
