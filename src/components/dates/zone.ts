import {userZone} from '@/utils/timezone';

export type TimeValue = number | string | Date;

/** A zone's name, or a user's settings. */
export type Timezone = string | Parameters<typeof userZone>[0];

/** Without a zone: the device's. */
export function zoneName(timezone: Timezone): string {
  return typeof timezone === 'string' ? timezone || userZone() : userZone(timezone);
}
