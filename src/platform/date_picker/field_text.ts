import type {DatePickerProps} from '.';
import {inZone, minutesEastOfUtc} from '../time';

type Mode = DatePickerProps['mode'];
type Choice = Pick<DatePickerProps, 'value' | 'mode' | 'minuteInterval' | 'timeZoneName'>;

const MINUTE_MS = 60_000;

/** The value of a browser's date or time field: "2025-01-31", "09:05". */
export function toFieldText(date: Date, mode: Mode, zone = ''): string {
  return inZone(date, zone).format(mode === 'date' ? 'YYYY-MM-DD' : 'HH:mm', 'en');
}

/** A chosen day keeps the value's time, and a chosen time its day. */
export function fromFieldText(text: string, {value, mode, minuteInterval, timeZoneName = ''}: Choice): Date {
  const day = mode === 'date' ? text : toFieldText(value, 'date', timeZoneName);
  const time = mode === 'time' ? text : toFieldText(value, 'time', timeZoneName);
  const step = (mode === 'time' ? minuteInterval : 1) * MINUTE_MS;
  const wallClock = Math.round(Date.parse(`${day}T${time}Z`) / step) * step;

  // The offset depends on the time that is being calculated, so it is taken from a first guess.
  const offsetAt = (ms: number) =>
    (minutesEastOfUtc(timeZoneName, ms) ?? -new Date(ms).getTimezoneOffset()) * MINUTE_MS;
  return new Date(wallClock - offsetAt(wallClock - offsetAt(wallClock)));
}
