import {takesLetters} from '../browser_field';

type Point = {x: number; y: number};
type OnZoom = (factor: number, at?: Point) => void;

const KEY_FACTOR = 1.25;
const KEY_STEP = 60;
const PAGE_SHARE = 0.85;
/**
 * How far a wheel with Ctrl turns to double the size. A pinch on a touch pad comes as the same event, in finer steps.
 */
const DOUBLING = 200;

/** Listens to two fingers, the wheel with Ctrl, and keys. Points are in the view. Returns a function that ends it. */
export function listenToInput(view: HTMLElement, onZoom: OnZoom): () => void {
  const listening = new AbortController();
  const options = {signal: listening.signal, passive: false};
  let pinch: {middle: Point; distance: number} | undefined;

  view.addEventListener(
    'wheel',
    (event) => {
      if (event.ctrlKey) {
        event.preventDefault();
        onZoom(2 ** (-event.deltaY / DOUBLING), pointIn(view, event));
      }
    },
    options,
  );
  const keys: Partial<Record<string, () => void>> = {
    '+': () => onZoom(KEY_FACTOR),
    '=': () => onZoom(KEY_FACTOR),
    '-': () => onZoom(1 / KEY_FACTOR),
    ArrowDown: () => view.scrollBy(0, KEY_STEP),
    ArrowLeft: () => view.scrollBy(-KEY_STEP, 0),
    ArrowRight: () => view.scrollBy(KEY_STEP, 0),
    ArrowUp: () => view.scrollBy(0, -KEY_STEP),
    End: () => view.scrollTo({top: view.scrollHeight}),
    Home: () => view.scrollTo({top: 0}),
    PageDown: () => view.scrollBy(0, PAGE_SHARE * view.clientHeight),
    PageUp: () => view.scrollBy(0, -PAGE_SHARE * view.clientHeight),
  };
  // The focus may be on the header's button, or nowhere.
  document.addEventListener(
    'keydown',
    (event) => {
      const {key, target, ctrlKey, metaKey, altKey} = event;
      const isElsewhere = takesLetters(target) || (target instanceof Element && target.closest('[role="alertdialog"]'));
      if (keys[key] && !isElsewhere && !ctrlKey && !metaKey && !altKey && view.checkVisibility()) {
        event.preventDefault();
        keys[key]();
      }
    },
    options,
  );
  function followFingers(event: TouchEvent) {
    if (event.touches.length !== 2) {
      pinch = undefined;
      return;
    }
    event.preventDefault();
    const [one, other] = [...event.touches].map((touch) => pointIn(view, touch));
    const middle = {x: (one.x + other.x) / 2, y: (one.y + other.y) / 2};
    const distance = Math.max(1, Math.hypot(one.x - other.x, one.y - other.y));
    if (pinch) {
      view.scrollBy(pinch.middle.x - middle.x, pinch.middle.y - middle.y);
      onZoom(distance / pinch.distance, middle);
    }
    pinch = {middle, distance};
  }
  for (const type of ['touchstart', 'touchmove', 'touchend', 'touchcancel'] as const) {
    view.addEventListener(type, followFingers, options);
  }
  return () => listening.abort();
}

export function pointIn(view: HTMLElement, {clientX, clientY}: {clientX: number; clientY: number}): Point {
  const {left, top} = view.getBoundingClientRect();
  return {x: clientX - left, y: clientY - top};
}
