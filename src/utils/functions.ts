export const DOUBLE_TAP_DELAY = 750;

export function emptyFunction(): void {}

/** Gives the same result for the same object, and forgets it with the object. */
export function oncePer<Key extends object, Result>(make: (key: Key) => Result): (key: Key) => Result {
  const made = new WeakMap<Key, Result>();
  return (key) => {
    const result = made.get(key) ?? make(key);
    made.set(key, result);
    return result;
  };
}

/** Runs the handler at once and drops further calls until the delay has passed. */
export function preventDoubleTap<Args extends unknown[]>(
  handler: (...args: Args) => unknown,
  waitMs = DOUBLE_TAP_DELAY,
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
      setTimeout(() => (isOpen = true), waitMs);
    }
  };
}

/** Runs the handler once for a burst of calls, after the last one. */
export function debounce<Args extends unknown[]>(
  handler: (...args: Args) => unknown,
  wait: number,
): (...args: Args) => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  return (...args) => {
    clearTimeout(timer);
    timer = setTimeout(() => handler(...args), wait);
  };
}
