import {isField} from '@/platform/browser_field';

const SCROLL_KEYS = new Set(['ArrowUp', 'ArrowDown', 'PageUp', 'PageDown', 'Home', 'End', ' ']);

/** Calls the listener whenever the user does something that scrolls: wheel, finger, keys or a scroll bar. */
export function onScrollInput(target: Document | HTMLElement, listener: () => void, signal: AbortSignal): void {
  const options = {capture: true, passive: true, signal};
  target.addEventListener('wheel', listener, options);
  target.addEventListener('touchmove', listener, options);
  target.addEventListener('keydown', (event) => isScrollKey(event) && listener(), options);

  // While a scroll bar is held, the page hears of no moves. So each scroll then counts as one of the user's.
  let isBarHeld = false;
  target.addEventListener('mousedown', (event) => (isBarHeld = canScroll(event.target)), options);
  window.addEventListener('mouseup', () => (isBarHeld = false), options);
  target.addEventListener('scroll', () => isBarHeld && listener(), options);
}

function isScrollKey(event: Event) {
  if (!(event instanceof KeyboardEvent)) {
    return false;
  }
  return event.key === 'Tab' || (!isField(event.target) && SCROLL_KEYS.has(event.key));
}

function canScroll(target: EventTarget | null) {
  return target instanceof HTMLElement && target.scrollHeight > target.clientHeight;
}
