import type {IntlShape} from 'react-intl';

import {getFormattedTime} from '@/components/dates/formatted_time';
import {DAY} from '@/constants/durations';

type Clock = {zone: string; isMilitaryTime: boolean};

/** "Friday, April 12 at 9:00 AM" in the user's time zone. With `now`, only dates within a day have a time of day. */
export function getDueDateString(
  intl: IntlShape,
  dueDate: number | undefined,
  {zone, isMilitaryTime}: Clock,
  now?: number,
): string {
  if (!dueDate || dueDate < 0) {
    return intl.formatMessage({id: 'tactoras.due_date.none', defaultMessage: 'None'});
  }
  const date = intl.formatDate(dueDate, {weekday: 'long', month: 'long', day: 'numeric', timeZone: zone});
  if (now !== undefined && Math.abs(dueDate - now) >= DAY) {
    return date;
  }
  // A non-breaking space keeps "PM" beside its number.
  const time = getFormattedTime(isMilitaryTime, zone, dueDate, intl.locale).replaceAll(' ', '\u00a0');
  return intl.formatMessage({id: 'tactoras.due_date.date_at_time', defaultMessage: '{date} at {time}'}, {date, time});
}
