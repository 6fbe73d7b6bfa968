import type {DatePickerProps} from '.';
import {inZone} from '../time';

type Mode = DatePickerProps['mode'];
type Choice = Pick<DatePickerProps, 'value' | 'mode' | 'minuteInterval' | 'timeZoneName'>;

/** The value of a browser's date or time field: "2025-01-31", "09:05". */
export function toFieldText(date: Date, mode: Mode, zone = ''): string {
  return inZone(date, zone).format(mode === 'date' ? 'YYYY-MM-DD' : 'HH:mm', 'en');
}

/** A chosen day keeps the value's time, and a chosen time its day. */
export function fromFieldText(text: string, {value, mode, minuteInterval, timeZoneName = ''}: Choice): Date {
  const day = mode === 'date' ? text : toFieldText(value, 'date', timeZoneName);
  const time = mode === 'time' ? text : toFieldText(value, 'time', timeZoneName);
  const chosen = inZone(`${day}T${time}`, timeZoneName);
  const step = mode === 'time' ? minuteInterval : 1;
  const nearest = Math.round(chosen.minute / step) * step;
  return new Date(chosen.plusMinutes(nearest - chosen.minute).epochMs);
}
