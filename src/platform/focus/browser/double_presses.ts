import {isStray, rememberPress} from '../double_presses';

const PARTS_OF_PRESS = [
  'pointerdown',
  'touchstart',
  'touchmove',
  'pointerup',
  'touchend',
  'touchcancel',
  'mousedown',
  'mouseup',
  'click',
] as const;

const CONTROL = 'a, button, input, textarea, [tabindex]';

/** Keeps stray presses from all that listens, also from what closes at a press beside it. */
export function dropStrayPresses(signal: AbortSignal): void {
  const options = {signal, capture: true};
  let isByMouse = false;
  let began = 0;
  let isDropped = false;
  let met: Element | null = null;

  // Timed from touch to touch, as on Android: however long a finger rests, it may tap "Back" twice on purpose.
  const pressOf = ({clientX: x, clientY: y}: MouseEvent) => ({x, y, at: began});
  const isStrayPart = (event: MouseEvent) => isStray(pressOf(event), isByMouse ? event.detail > 1 : undefined);

  window.addEventListener(
    'pointerdown',
    (event) => {
      isByMouse = event.pointerType === 'mouse';
      began = event.timeStamp;
      isDropped = isStrayPart(event);
    },
    options,
  );
  // From this event on, a mouse tells of a double click. A tap's click goes to what is there when the finger leaves.
  window.addEventListener(
    'mousedown',
    (event) => {
      const control = event.target instanceof Element ? event.target.closest(CONTROL) : null;
      isDropped ||= isStrayPart(event) || (isByMouse && event.detail > 1 && isUnlike(control, met));
      met = isDropped ? met : control;
    },
    options,
  );
  window.addEventListener(
    'click',
    (event) => {
      // A click by the keyboard or by a script has no detail.
      const isByHand = event.detail > 0;
      isDropped = isByHand && (isDropped || isStrayPart(event));
      if (isByHand && !isDropped) {
        rememberPress(pressOf(event));
      }
    },
    options,
  );

  function drop(event: Event) {
    if (isDropped) {
      event.stopImmediatePropagation();
      // Otherwise the press would still move the focus or follow a link.
      if (event.type === 'mousedown' || event.type === 'click') {
        event.preventDefault();
      }
    }
  }
  PARTS_OF_PRESS.forEach((type) => window.addEventListener(type, drop, options));
}

/**
 * Whether the first half of a double click has brought another control beneath the mouse. Chips that are removed in a
 * row are alike, and each click there is meant.
 */
function isUnlike(control: Element | null, met: Element | null): boolean {
  return control !== met && (met?.isConnected === true || control?.className !== met?.className);
}
