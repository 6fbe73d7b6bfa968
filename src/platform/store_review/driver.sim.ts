/*
 * Plays the store in memory: `driver` answers from the shared `store`, which a test changes
 * through `control`. Until `setAvailable(true)` each request fails, and failed ones are not
 * counted.
 */
import type {StoreReview} from '.';

const untouched = () => ({isAvailable: false, failsNext: false, requests: 0});
let store = untouched();

export const driver: StoreReview = {
  isAvailable: async () => store.isAvailable,
  async request() {
    const fails = store.failsNext || !store.isAvailable;
    // Cleared before the throw, so `failNext` spoils a single request.
    store.failsNext = false;
    if (fails) {
      throw new Error('The store takes no review now');
    }
    store.requests++;
  },
};

export const control = {
  requests: () => store.requests,
  setAvailable(isAvailable: boolean) {
    store.isAvailable = isAvailable;
  },
  failNext() {
    store.failsNext = true;
  },
  reset() {
    store = untouched();
  },
};
