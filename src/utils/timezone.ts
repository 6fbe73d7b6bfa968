import {deviceTimeZone} from '@/platform/locale';
import {inZone, minutesEastOfUtc, type ZonedTime} from '@/platform/time';
import type {UserTimezone} from '@/types/user';

type UserWithTimezone = {timezone?: UserTimezone | null};

/** The zone of the user's settings. Empty means the device's zone. For the current user, views use `useClock`. */
export function getUserTimezone(user?: UserWithTimezone): string {
  const timezone = user?.timezone;
  return (timezone && (isAutomatic(timezone) ? timezone.automaticTimezone : timezone.manualTimezone)) || '';
}

export function getUserTimezoneProps(user?: UserWithTimezone): UserTimezone & {useAutomaticTimezone: boolean} {
  const useAutomaticTimezone = !user?.timezone || isAutomatic(user.timezone);
  return {automaticTimezone: '', manualTimezone: '', ...user?.timezone, useAutomaticTimezone};
}

const HO_CHI_MINH_CITY = ['Asia/Ho_Chi_Minh', 'Asia/Saigon'];

/** "Buenos Aires" for "America/Argentina/Buenos_Aires". */
export function getTimezoneRegion(zone: string): string {
  if (HO_CHI_MINH_CITY.includes(zone)) {
    return 'Hồ Chí Minh';
  }
  return zone.includes('/') ? zone.slice(zone.lastIndexOf('/') + 1).replaceAll('_', ' ') : zone;
}

/** Counts a zone once, even if it is listed by its old and new name, like "Asia/Saigon" and "Asia/Ho_Chi_Minh". */
export function countTimezones(names: readonly string[]): number {
  return new Set(names.map(commonName)).size;
}

function commonName(zone: string): string {
  try {
    return new Intl.DateTimeFormat('en', {timeZone: zone}).resolvedOptions().timeZone;
  } catch {
    return zone;
  }
}

export function getCurrentMomentForTimezone(zone?: string | null): ZonedTime {
  return inZone(Date.now(), zone ?? '');
}

/** Minutes east of UTC, now. */
export function getUtcOffsetForTimeZone(zone: string): number {
  return minutesEastOfUtc(zone || deviceTimeZone(), Date.now()) ?? 0;
}

function isAutomatic({useAutomaticTimezone}: UserTimezone): boolean {
  return String(useAutomaticTimezone) === 'true';
}
