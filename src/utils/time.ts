import type {IntlShape} from 'react-intl';

import {MINUTE_INTERVALS} from '@/constants/date_time';
import {inZone, type ZonedTime} from '@/platform/time';

import {normalizeForSearch} from './search_words';

type Duration = {days?: number; hours?: number; minutes?: number; seconds?: number};

export function toSeconds({days = 0, hours = 0, minutes = 0, seconds = 0}: Duration): number {
  return ((days * 24 + hours) * 60 + minutes) * 60 + seconds;
}

export function toMilliseconds(duration: Duration): number {
  return toSeconds(duration) * 1000;
}

export function isToday(date: Date, now: Date): boolean {
  return isSameDay(date, now);
}

export function isYesterday(date: Date, now: Date): boolean {
  const yesterday = new Date(now);
  yesterday.setDate(yesterday.getDate() - 1);
  return isSameDay(date, yesterday);
}

function isSameDay(a: Date, b: Date): boolean {
  return a.toDateString() === b.toDateString();
}

export function isSameYear(a: Date, b: Date): boolean {
  return a.getFullYear() === b.getFullYear();
}

/** Rounds up to the next step. A time whose minute stands on a step comes back untouched, seconds included. */
export function getRoundedTime(time: ZonedTime, minuteInterval: number): ZonedTime {
  const pastStep = time.minute % minuteInterval;
  return pastStep === 0 ? time : time.plusMinutes(minuteInterval - pastStep).cutToMinute();
}

export function toValidMinuteInterval(wanted: number): number {
  const distance = (interval: number) => Math.abs(interval - wanted);
  return MINUTE_INTERVALS.reduce<number>(
    (nearest, interval) => (distance(interval) < distance(nearest) ? interval : nearest),
    MINUTE_INTERVALS[0],
  );
}

/** "Jan 31, 2025, 9:00 AM" */
export function getReadableTimestamp(timestamp: number, zone: string, isMilitaryTime: boolean, locale: string): string {
  const date = new Intl.DateTimeFormat(locale, {dateStyle: 'medium', timeZone: zone || undefined}).format(timestamp);
  return `${date}, ${inZone(timestamp, zone).clock(isMilitaryTime, locale)}`;
}

/**
 * Reads a typed time of day, like "14:30", "2:30 PM", "230pm" or "9", and the Vietnamese "14 giờ 30", "14g30", "9h" and
 * "2:30 CH".
 */
export function parseTimeString(text: string): {hours: number; minutes: number} | undefined {
  const english = normalizeForSearch(text.trim()).replace(/sa$/, 'am').replace(/ch$/, 'pm');
  const match = /^(\d{1,2})(?:\s*(?:[:.hg]|gio)?\s*(\d{2})|\s*(?:[hg]|gio))?\s*(?:([ap])\.?(?:m\.?)?)?$/.exec(english);
  if (!match) {
    return undefined;
  }
  const [hours, minutes, half] = [Number(match[1]), Number(match[2] ?? 0), match[3]];
  if (minutes > 59 || (half ? hours < 1 || hours > 12 : hours > 23)) {
    return undefined;
  }
  return {hours: half ? (hours % 12) + (half === 'p' ? 12 : 0) : hours, minutes};
}

/** A span as "1:05" or "1:02:05"; in the long form as "1 minute 5 seconds". */
export function formatTime(totalSeconds: number, intl?: IntlShape, {long = false} = {}): string {
  const whole = Number.isFinite(totalSeconds) ? Math.max(0, Math.floor(totalSeconds)) : 0;
  if (long) {
    return spellOutSeconds(whole, intl?.locale ?? 'en');
  }
  const [hours, minutes, seconds] = [Math.floor(whole / 3600), Math.floor(whole / 60) % 60, whole % 60];
  return hours ? `${hours}:${twoDigits(minutes)}:${twoDigits(seconds)}` : `${minutes}:${twoDigits(seconds)}`;
}

function spellOutSeconds(total: number, locale: string): string {
  const amounts = {
    day: Math.floor(total / 86400),
    hour: Math.floor(total / 3600) % 24,
    minute: Math.floor(total / 60) % 60,
    second: total % 60,
  };
  const spell = (unit: string, amount: number) =>
    new Intl.NumberFormat(locale, {style: 'unit', unit, unitDisplay: 'long'}).format(amount);
  const words = Object.entries(amounts).flatMap(([unit, amount]) => (amount ? spell(unit, amount) : []));
  return words.join(' ') || spell('second', 0);
}

function twoDigits(value: number): string {
  return String(value).padStart(2, '0');
}
