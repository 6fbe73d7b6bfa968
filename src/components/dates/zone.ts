import {getDeviceTimezone} from '@/utils/timezone';

export type TimeValue = number | string | Date;

/** Without a zone: the device's. Formatters cannot handle an empty one. */
export function zoneName(timezone?: string): string {
  return timezone || getDeviceTimezone();
}
