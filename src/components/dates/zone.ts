import {getDeviceTimezone} from '@/utils/timezone';

export type TimeValue = number | string | Date;

/** Gives the device's zone if none is set, because formatters cannot handle an empty one. */
export function zoneName(timezone?: string): string {
  return timezone || getDeviceTimezone();
}
