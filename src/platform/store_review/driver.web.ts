/*
 * Reports no store in a browser and rejects each request.
 */
import type {StoreReview} from '.';

export const driver: StoreReview = {
  isAvailable: async () => false,
  request: () => Promise.reject(new Error('No store has this page.')),
};
