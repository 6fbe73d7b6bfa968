import {MINUTE} from '@/constants/durations';
import {SNACK_BAR_TYPE} from '@/constants/snack_bar';

import {showSnackBar} from './snack_bar';

let toldAt = -Infinity;

/** Whether the device has just been found full: what fails now does so for want of room. */
export function isStorageKnownFull(): boolean {
  return Date.now() - toldAt < MINUTE;
}

export function tellOfFullStorage(error: unknown): void {
  if (!isStorageKnownFull()) {
    toldAt = Date.now();
    showSnackBar({barType: SNACK_BAR_TYPE.ACTION_FAILED, error});
  }
}
