import type {BackButtonDriver} from '.';

let latestFirst: (() => boolean)[] = [];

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
  /** Whether somebody took the key. */
  press: () => latestFirst.some((listener) => listener()),
  reset() {
    latestFirst = [];
  },
};
