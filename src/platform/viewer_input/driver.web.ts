import type {ViewerInput, ViewerInputDriver} from '.';

export const driver: ViewerInputDriver = {listenToKeysAndWheel};

const KEY_ZOOM = 1.5;
/** How far a wheel turns to double the size. A pinch on a touch pad comes as a wheel with Ctrl, in finer steps. */
const DOUBLING = {wheel: 300, touchPad: 70};

function listenToKeysAndWheel(viewer: unknown, {onArrow, onZoom}: ViewerInput) {
  if (!(viewer instanceof HTMLElement)) {
    return undefined;
  }
  const zoomCentre = (factor: number) => onZoom(factor, {x: innerWidth / 2, y: innerHeight / 2});
  const keys: Partial<Record<string, () => void>> = {
    ArrowLeft: () => onArrow(-1),
    ArrowRight: () => onArrow(1),
    '+': () => zoomCentre(KEY_ZOOM),
    '-': () => zoomCentre(1 / KEY_ZOOM),
  };
  function onKey(event: KeyboardEvent) {
    const {key, target, altKey, ctrlKey, metaKey} = event;
    // The focus falls to the page when its button goes away.
    const isForViewer =
      target === document.body || (viewer instanceof Node && target instanceof Node && viewer.contains(target));
    if (isForViewer && !altKey && !ctrlKey && !metaKey && keys[key]) {
      event.preventDefault();
      keys[key]();
    }
  }
  function onWheel(event: WheelEvent) {
    event.preventDefault();
    const doubling = event.ctrlKey ? DOUBLING.touchPad : DOUBLING.wheel;
    onZoom(2 ** (-event.deltaY / doubling), {x: event.clientX, y: event.clientY});
  }

  const listening = new AbortController();
  document.addEventListener('keydown', onKey, {signal: listening.signal});
  viewer.addEventListener('wheel', onWheel, {signal: listening.signal, passive: false});
  return () => listening.abort();
}
