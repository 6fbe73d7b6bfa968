import type {BackButtonDriver, BackListener} from '.';

let latestFirst: BackListener[] = [];

export const driver: BackButtonDriver = {
  onBack(listener) {
    latestFirst = [listener, ...latestFirst];
    return {
      remove() {
        latestFirst = latestFirst.filter((other) => other !== listener);
      },
    };
  },
};

export const control = {
  /** Tells whether a listener has handled the key. */
  press: (isEscape = false) => latestFirst.some((listener) => listener(isEscape)),
  reset() {
    latestFirst = [];
  },
};
