/*
 * Hands both calls straight to `expo-store-review`.
 */
import {isAvailableAsync, requestReview} from 'expo-store-review';

import type {StoreReview} from '.';

export const driver: StoreReview = {isAvailable: isAvailableAsync, request: requestReview};
