/*
 * Passes on the driver that the bundler picks for the platform.
 */
import {driver} from './driver';

export interface StoreReview {
  isAvailable(): Promise<boolean>;
  request(): Promise<void>;
}

export const storeReview: StoreReview = driver;
