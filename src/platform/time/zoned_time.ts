import moment, {type Moment} from 'moment-timezone/moment-timezone';

import {deviceTimeZone} from '@/platform/locale';

import {dateLanguage} from './languages';
import {findZone} from './zones';

/** An empty or unknown zone stands for the device's. A text without an offset is read as a time in the zone. */
export function inZone(value: number | string | Date, zone: string): ZonedTime {
  const name = findZone(zone) ? zone : deviceTimeZone();
  return new ZonedTime(findZone(name) ? moment.tz(value, name) : moment(value));
}

/** Undefined for an unknown zone. */
export function minutesEastOfUtc(zone: string, atMs: number): number | undefined {
  const minutesWest = findZone(zone)?.utcOffset(atMs);
  return minutesWest === undefined ? undefined : -minutesWest || 0;
}

/** The texts for all minutes of a day, by language and kind of clock. */
const clocks = new Map<string, string[]>();

/**
 * Gives the same as `inZone` and `clock`, but formats each minute of the day only once. Every row of a list needs one.
 */
export function clockAt(epochMs: number, zone: string, military: boolean, locale: string): string {
  const minutesEast =
    minutesEastOfUtc(zone, epochMs) ??
    minutesEastOfUtc(deviceTimeZone(), epochMs) ??
    -new Date(epochMs).getTimezoneOffset();
  const local = new Date(epochMs + minutesEast * 60_000);
  const kind = `${locale} ${military}`;
  const day = clocks.get(kind) ?? [];
  clocks.set(kind, day);
  return (day[local.getUTCHours() * 60 + local.getUTCMinutes()] ??= new ZonedTime(moment.utc(local)).clock(
    military,
    locale,
  ));
}

/** The clock of twelve hours in languages that usually count to 24 and name the half of the day first. */
const HALF_FIRST = new Map([
  ['hu', 'a[.] h:mm'],
  ['ja', 'Ah:mm'],
  ['zh-cn', 'Ah:mm'],
  ['zh-tw', 'Ah:mm'],
]);

/** An instant bound to a zone. It never changes: each step gives a new one. */
class ZonedTime {
  constructor(private readonly time: Moment) {}

  get epochMs(): number {
    return this.time.valueOf();
  }

  get year(): number {
    return this.time.year();
  }

  get hour(): number {
    return this.time.hour();
  }

  get minute(): number {
    return this.time.minute();
  }

  /** From 1, Monday, to 7. */
  get isoWeekday(): number {
    return this.time.isoWeekday();
  }

  plusMinutes(count: number): ZonedTime {
    return new ZonedTime(this.time.clone().add(count, 'minutes'));
  }

  plusHours(count: number): ZonedTime {
    return new ZonedTime(this.time.clone().add(count, 'hours'));
  }

  /** Calendar days: the time of day stays, also when summer time begins in between. */
  plusDays(count: number): ZonedTime {
    return new ZonedTime(this.time.clone().add(count, 'days'));
  }

  plusWeeks(count: number): ZonedTime {
    return this.plusDays(7 * count);
  }

  /** The 31st becomes the last day of a shorter month. */
  plusMonths(count: number): ZonedTime {
    return new ZonedTime(this.time.clone().add(count, 'months'));
  }

  cutToMinute(): ZonedTime {
    return new ZonedTime(this.time.clone().startOf('minute'));
  }

  /** The given full hour of the same day. */
  atHour(hour: number): ZonedTime {
    return new ZonedTime(this.time.clone().hour(hour).startOf('hour'));
  }

  startOfDay(): ZonedTime {
    return new ZonedTime(this.time.clone().startOf('day'));
  }

  endOfDay(): ZonedTime {
    return new ZonedTime(this.time.clone().endOf('day'));
  }

  startOfIsoWeek(): ZonedTime {
    return new ZonedTime(this.time.clone().startOf('isoWeek'));
  }

  /** The language decides: Saturday in English, Sunday in Vietnamese. */
  endOfWeek(locale: string): ZonedTime {
    return new ZonedTime(this.spokenIn(locale).endOf('week').locale('en'));
  }

  isBefore(other: ZonedTime): boolean {
    return this.epochMs < other.epochMs;
  }

  /** As "2025-01-31T09:00:00.000Z". */
  toIsoUtc(): string {
    return this.time.toISOString();
  }

  /** As "2025-01-31". */
  toDay(): string {
    return this.time.format('YYYY-MM-DD');
  }

  /** Without `military` it has twelve hours, also in languages that usually count to 24. */
  clock(military: boolean, locale: string): string {
    const time = this.spokenIn(locale);
    if (military) {
      return time.format('H:mm');
    }
    const usual = time.localeData().longDateFormat('LT');
    return time.format(usual.includes('A') ? usual : (HALF_FIRST.get(time.locale()) ?? 'h:mm A'));
  }

  /** As "CET", or as "+07" where the zone has no letters. */
  abbreviation(): string {
    return this.time.zoneAbbr() || this.time.format('Z');
  }

  format(pattern: string, locale: string): string {
    return this.spokenIn(locale).format(pattern);
  }

  /** As "5 minutes ago" or "in an hour". */
  relativeTo(now: number, locale: string): string {
    return this.spokenIn(locale).from(now);
  }

  /** The time between as "5 minutes" or "an hour". */
  spanSince(earlier: number, locale: string): string {
    return this.spokenIn(locale).from(earlier, true);
  }

  private spokenIn(locale: string): Moment {
    return this.time.clone().locale(dateLanguage(locale));
  }
}

export type {ZonedTime};
