import {isStray, notePress, REACH} from '../double_presses';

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

/** Keeps stray presses from all that listens, also from what closes at a press beside it. */
export function dropStrayPresses(signal: AbortSignal): void {
  const options = {signal, capture: true};
  let reach = REACH.finger;
  let isDropped = false;

  window.addEventListener(
    'pointerdown',
    (event) => {
      reach = event.pointerType === 'mouse' ? REACH.mouse : REACH.finger;
      isDropped = isStray(pressOf(event), reach);
    },
    options,
  );
  window.addEventListener(
    'click',
    (event) => {
      // A click by the keyboard or by a script has no detail.
      const isByHand = event.detail > 0;
      // A tap's click goes to what is there when the finger leaves.
      isDropped = isByHand && (isDropped || isStray(pressOf(event), reach));
      if (isByHand && !isDropped) {
        notePress(pressOf(event));
      }
    },
    options,
  );

  function drop(event: Event) {
    if (isDropped) {
      event.stopImmediatePropagation();
      // Otherwise it would still move the focus or follow a link.
      if (event.type === 'mousedown' || event.type === 'click') {
        event.preventDefault();
      }
    }
  }
  PARTS_OF_PRESS.forEach((type) => window.addEventListener(type, drop, options));
}

const pressOf = ({clientX: x, clientY: y, timeStamp: at}: MouseEvent) => ({x, y, at});
