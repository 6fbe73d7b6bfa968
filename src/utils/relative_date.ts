import {inZone, type ZonedTime} from '@/platform/time';

import {logWarning} from './log';
import {getCurrentMomentForTimezone} from './timezone';

// The dates of a server's forms: "today", "tomorrow", "yesterday", offsets like "+2d" and "-3H", or ISO 8601.

const DAY_WORDS = new Map([
  ['yesterday', -1],
  ['today', 0],
  ['tomorrow', 1],
]);
const OFFSET = /^([+-]\d{1,4})([dwmHMS])$/;
const ISO_DATE = /^\d{4}-\d{2}-\d{2}(?:$|[T ]\d{2})/;

function isRelativeDate(text = ''): boolean {
  return DAY_WORDS.has(text.toLowerCase()) || OFFSET.test(text);
}

function isTimeOffset(text: string): boolean {
  return OFFSET.test(text) && /[HMS]$/.test(text);
}

/** A relative day as "2025-01-31", a relative time as an instant in UTC, and any other text as it is. */
export function resolveRelativeDate(text: string, zone?: string): string {
  const now = getCurrentMomentForTimezone(zone || 'UTC');
  const days = DAY_WORDS.get(text.toLowerCase());
  if (days !== undefined) {
    return now.plusDays(days).toDay();
  }

  const [, amount, unit] = OFFSET.exec(text) ?? [];
  const count = Number(amount);
  switch (unit) {
    case 'd':
      return now.plusDays(count).toDay();
    case 'w':
      return now.plusWeeks(count).toDay();
    case 'm':
      return now.plusMonths(count).toDay();
    case 'H':
      return now.plusHours(count).toIsoUtc();
    case 'M':
      logWarning('[resolveRelativeDate]', `"${text}" was read as ${count} minutes. Months take a lower-case "m".`);
      return now.plusMinutes(count).toIsoUtc();
    case 'S':
      return new Date(now.epochMs + count * 1000).toISOString();
    default:
      return text;
  }
}

/** A day without a time stands for its start in the zone. */
export function parseDateInTimezone(text?: string, zone = ''): ZonedTime | undefined {
  const time = text && ISO_DATE.test(text) ? inZone(text, zone) : undefined;
  return time && Number.isFinite(time.epochMs) ? time : undefined;
}

/** With `keepCurrentTime`, a relative day gets the present time of day. */
export function getDateValue(value: unknown, zone?: string, keepCurrentTime = false): ZonedTime | undefined {
  if (typeof value !== 'string') {
    return undefined;
  }
  const time = parseDateInTimezone(resolveRelativeDate(value, zone), zone);
  if (time && keepCurrentTime && isRelativeDate(value) && !isTimeOffset(value)) {
    const now = getCurrentMomentForTimezone(zone);
    return time.atHour(now.hour).plusMinutes(now.minute);
  }
  return time;
}
