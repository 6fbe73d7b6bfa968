import type {IntlShape} from 'react-intl';

import {getFormattedTime} from '@/components/dates/formatted_time';
import {DAY} from '@/constants/durations';

type Clock = {zone: string; isMilitaryTime: boolean};

/** "Friday, April 12" in the user's time zone. The time of day is added within a day from now, or on request. */
export function getDueDateString(
  intl: IntlShape,
  dueDate: number | undefined,
  {zone, isMilitaryTime}: Clock,
  {showsTime = false} = {},
): string {
  if (!dueDate || dueDate < 0) {
    return intl.formatMessage({id: 'tactoras.due_date.none', defaultMessage: 'None'});
  }
  const date = intl.formatDate(dueDate, {weekday: 'long', month: 'long', day: 'numeric', timeZone: zone});
  if (!showsTime && Math.abs(dueDate - Date.now()) >= DAY) {
    return date;
  }
  // A non-breaking space keeps "PM" beside its number.
  const time = getFormattedTime(isMilitaryTime, zone, dueDate, intl.locale).replaceAll(' ', '\u00a0');
  return intl.formatMessage({id: 'tactoras.due_date.date_at_time', defaultMessage: '{date} at {time}'}, {date, time});
}
