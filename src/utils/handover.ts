type Handover<T> = {
  set: (value: T | undefined) => void;
  get: () => T | undefined;
  remove: () => void;
  /** Leaves alone what somebody else has put in since. */
  removeIf: (value: T | undefined) => void;
};

/** Holds one value that a screen passes to the next, if it cannot be a parameter. */
export function createHandover<T>(): Handover<T> {
  let held: T | undefined;
  return {
    set(value) {
      held = value;
    },
    get: () => held,
    remove() {
      held = undefined;
    },
    removeIf(value) {
      if (held === value) {
        held = undefined;
      }
    },
  };
}
