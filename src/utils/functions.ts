/** The longest pause within a double click. Whoever presses later means it, as after ticking a task by mistake. */
export const DOUBLE_TAP_DELAY = 500;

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
export function preventDoubleTap<Args extends unknown[]>(handler: (...args: Args) => unknown): (...args: Args) => void {
  let isOpen = true;
  return (...args) => {
    if (!isOpen) {
      return;
    }
    isOpen = false;
    try {
      handler(...args);
    } finally {
      setTimeout(() => (isOpen = true), DOUBLE_TAP_DELAY);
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
