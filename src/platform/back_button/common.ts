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

/** Tells whether a listener has handled the key. */
export const pressBack = (isEscape = false) => latestFirst.some((listener) => listener(isEscape));

export function forgetListeners(): void {
  latestFirst = [];
}
