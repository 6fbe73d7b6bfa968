import {type IntlShape, useIntl} from 'react-intl';
import {Text, type TextProps} from 'react-native';

import {inZone} from '@/platform/time';

import {getFormattedTime} from './formatted_time';
import type {TimeValue} from './time_value';
import {useClock} from './use_clock';
import {useNow} from './use_now';

type Wording = {
  /** Begins with "Until". */
  showPrefix?: boolean;
  /** Writes "Today" also before a time of day. */
  showToday?: boolean;
  /** Whether to show the time. By default it shows up to tomorrow, but not for the very end of today. */
  showTimeCompulsory?: boolean;
  withinBrackets?: boolean;
};

type Viewer = {zone: string; isMilitaryTime: boolean; now: number};
type Props = Wording & Pick<TextProps, 'style' | 'testID'> & {time: TimeValue};

/** When a custom status ends, as seen from the current user's today. */
export function CustomStatusExpiry({time, style, testID, ...wording}: Props) {
  const intl = useIntl();
  const clock = useClock();
  const text = useNow((now) => describeExpiry(intl, time, {...clock, now}, wording));
  return (
    <Text style={style} testID={testID}>
      {text}
    </Text>
  );
}

export function describeExpiry(intl: IntlShape, time: TimeValue, viewer: Viewer, wording: Wording): string {
  const {zone, isMilitaryTime} = viewer;
  const {epochMs, year} = inZone(time, zone);
  const now = inZone(viewer.now, zone);
  const endOfDay = (daysAhead: number) => now.plusDays(daysAhead + 1).startOfDay().epochMs - 1;
  const endsWithToday = epochMs === endOfDay(0);
  const isToday = epochMs <= endOfDay(0);
  const isNearDay = epochMs <= endOfDay(1);
  const showsTime = wording.showTimeCompulsory ?? (isNearDay && !endsWithToday);

  function nameDay() {
    if (isToday) {
      const today = intl.formatMessage({id: 'custom_status.expiry_time.today', defaultMessage: 'Today'});
      return endsWithToday || wording.showToday ? today : '';
    }
    if (isNearDay) {
      return intl.formatMessage({id: 'custom_status.expiry_time.tomorrow', defaultMessage: 'Tomorrow'});
    }
    const format = (options: Intl.DateTimeFormatOptions) => intl.formatDate(epochMs, {...options, timeZone: zone});
    if (year !== now.year) {
      return format({dateStyle: 'medium'});
    }
    return format(epochMs > endOfDay(6) ? {month: 'short', day: 'numeric'} : {weekday: 'long'});
  }

  // Translations of "Today" and "Tomorrow" begin with a capital, which only English keeps in the middle of a text.
  const beginsText = !wording.showPrefix || !isNearDay || intl.locale.startsWith('en');
  const day = beginsText ? nameDay() : nameDay().toLocaleLowerCase(intl.locale);
  const text = [
    wording.showPrefix && intl.formatMessage({id: 'custom_status.expiry.until', defaultMessage: 'Until'}),
    day,
    showsTime && day && intl.formatMessage({id: 'custom_status.expiry.at', defaultMessage: 'at'}),
    showsTime && getFormattedTime(isMilitaryTime, zone, epochMs, intl.locale),
  ]
    .filter(Boolean)
    .join(' ');
  return wording.withinBrackets ? `(${text})` : text;
}
