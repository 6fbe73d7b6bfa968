type OneSlot<T> = {
  set: (value: T | undefined) => void;
  get: () => T | undefined;
  remove: () => void;
  /** Leaves alone what somebody else has put in since. */
  removeIf: (value: T | undefined) => void;
};

/** A place for one value, through which a screen hands the next one what cannot travel as a parameter. */
export function oneSlot<T>(): OneSlot<T> {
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
