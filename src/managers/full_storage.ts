import {MINUTE} from '@/constants/durations';
import {SNACK_BAR_TYPE} from '@/constants/snack_bar';

import {showSnackBar} from './snack_bar';

let toldAt = -Infinity;

/** Whether the device was found full within the last minute. Other failures then probably have the same cause. */
export function isStorageKnownFull(): boolean {
  return Date.now() - toldAt < MINUTE;
}

export function reportFullStorage(error: unknown): void {
  if (!isStorageKnownFull()) {
    toldAt = Date.now();
    showSnackBar({barType: SNACK_BAR_TYPE.ACTION_FAILED, error});
  }
}
