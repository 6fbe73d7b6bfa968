import {useIntl, type IntlShape} from 'react-intl';
import {Text, type TextProps} from 'react-native';

import {DateTime} from '@/constants/date_time';
import {inZone} from '@/platform/time';

import type {TimeValue} from './time_value';
import {useNow} from './use_now';

const {MINUTE, HOUR, DAY, DAYS_31, DAYS_366} = DateTime.SECONDS;

export function FriendlyDate({value, ...props}: TextProps & {value: TimeValue}) {
  return <Text {...props}>{useFriendlyDate(value)}</Text>;
}

export function useFriendlyDate(value: TimeValue): string {
  const intl = useIntl();
  return useNow((now) => getFriendlyDate(intl, value, now));
}

/** "Now", "5 min. ago", "yesterday", "last month". Days are those of the user's calendar, in their zone. */
export function getFriendlyDate(intl: IntlShape, value: TimeValue, present: number): string {
  const [date, now] = [new Date(value), new Date(present)];
  const seconds = Math.abs(date.getTime() - now.getTime()) / 1000;
  const say = (unit: Intl.RelativeTimeFormatUnitSingular, numberOf: (time: Date) => number) => {
    const text = intl.formatRelativeTime(numberOf(date) - numberOf(now), unit, {
      numeric: 'auto',
      style: unit === 'minute' ? 'short' : 'long',
    });
    // Vietnamese has a capital here, as if it began the sentence.
    return text.charAt(0).toLocaleLowerCase(intl.locale) + text.slice(1);
  };
  const whole = (unitSeconds: number) => (time: Date) => Math.floor(time.getTime() / 1000 / unitSeconds);
  /** The day of the user's calendar, as a date in UTC. */
  const dayOf = (time: Date) => new Date(inZone(time, intl.timeZone ?? '').toDay());

  if (seconds < MINUTE) {
    return intl.formatMessage({id: 'friendly_date.now', defaultMessage: 'Now'});
  }
  if (seconds < HOUR) {
    return say('minute', whole(MINUTE));
  }
  if (seconds < DAY) {
    return say('hour', whole(HOUR));
  }
  if (seconds < DAYS_31 && isWithinAMonth(dayOf(date), dayOf(now))) {
    return say('day', (time) => whole(DAY)(dayOf(time)));
  }
  if (seconds < DAYS_366) {
    return say('month', (time) => dayOf(time).getUTCFullYear() * 12 + dayOf(time).getUTCMonth());
  }
  return say('year', (time) => dayOf(time).getUTCFullYear());
}

/** True within the same month, and until the earlier date's day of the month comes round again. */
function isWithinAMonth(a: Date, b: Date) {
  const [earlier, later] = a < b ? [a, b] : [b, a];
  return earlier.getUTCMonth() === later.getUTCMonth() || later.getUTCDate() < earlier.getUTCDate();
}
