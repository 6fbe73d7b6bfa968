const DOUBLE_TAP_DELAY = 750;

export function identity<T>(value: T): T {
  return value;
}

export function emptyFunction(): void {}

/** Runs the handler at once and drops further calls until the delay has passed. */
export function preventDoubleTap<Args extends unknown[]>(
  handler: (...args: Args) => unknown,
  delay = DOUBLE_TAP_DELAY,
): (...args: Args) => void {
  let isOpen = true;
  return (...args) => {
    if (!isOpen) {
      return;
    }
    isOpen = false;
    try {
      handler(...args);
    } finally {
      setTimeout(() => (isOpen = true), delay);
    }
  };
}

/** Runs the handler once for a burst of calls: after the last one, or with `immediate` at the first. */
export function debounce<Args extends unknown[]>(
  handler: (...args: Args) => unknown,
  wait: number,
  immediate = false,
  afterCall?: () => void,
): (...args: Args) => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const run = (args: Args) => {
    handler(...args);
    afterCall?.();
  };
  return (...args) => {
    const startsBurst = timer === undefined;
    clearTimeout(timer);
    timer = setTimeout(() => {
      timer = undefined;
      if (!immediate) {
        run(args);
      }
    }, wait);
    if (immediate && startsBurst) {
      run(args);
    }
  };
}
