import {useEffect, useState} from 'react';
import {useIntl} from 'react-intl';
import {StyleSheet, View} from 'react-native';

import {useObserved} from '@/database/hooks';
import {observeIsMilitaryTime} from '@/database/queries/preference';
import {useServer} from '@/database/server_context';
import {DatePicker} from '@/platform/date_picker';
import {dropSecondPress} from '@/platform/focus';
import {inZone, type ZonedTime} from '@/platform/time';
import {getKeyboardAppearanceFromTheme} from '@/theme/colors';
import {useTheme} from '@/theme/provider';
import {useGivenState} from '@/utils/hooks/use_given_state';
import {parseDateInTimezone} from '@/utils/relative_date';
import {serverNow} from '@/utils/server_time';
import {getRoundedTime, toValidMinuteInterval} from '@/utils/time';

import {Button} from '../button';
import {TypedTime} from './typed_time';

type Mode = 'date' | 'time';

type Props = {
  handleChange: (time: ZonedTime) => void;
  /** If not given, the device's zone. */
  timezone?: string;
  initialDate?: ZonedTime;
  showInitially?: Mode;
  dateOnly?: boolean;
  /** The minutes between the times that can be chosen. If not given, any minute can be. */
  minuteInterval?: number;
  /** Counts only without a `minDate`. */
  allowPastDates?: boolean;
  /** ISO 8601, as `maxDate`. */
  minDate?: string;
  maxDate?: string;
  /** The time is typed instead of picked. */
  allowManualTimeEntry?: boolean;
  /** Gets a typed text that is no time. The earlier time then no longer counts. */
  handleUnreadable?: (typed: string) => void;
  testID?: string;
};

const UNNAMED = 'custom_status_clear_after';
const OFFERED_STEP = 30;

/** Two buttons that open the device's pickers for a day and for a time of day. */
export function DateTimeSelector({handleChange, timezone = '', dateOnly, minuteInterval = 1, testID, ...props}: Props) {
  const intl = useIntl();
  const theme = useTheme();
  const {serverUrl, database} = useServer();
  const isMilitaryTime = useObserved(() => observeIsMilitaryTime(database), [database]);

  const step = toValidMinuteInterval(minuteInterval);
  const now = inZone(serverNow(serverUrl), timezone);
  const soonest = dateOnly ? now.startOfDay() : soonestAfter(now, step > 1 ? step : OFFERED_STEP);
  const initial = props.initialDate?.epochMs;
  const [chosen, setChosen] = useGivenState(Number.isFinite(initial) ? initial : undefined);
  const value = inZone(chosen ?? soonest.epochMs, timezone);
  const earliest = props.minDate || props.allowPastDates ? parseDateInTimezone(props.minDate, timezone) : now;
  const latest = parseDateInTimezone(props.maxDate, timezone);

  const [open, setOpen] = useState<Mode | 'typed' | undefined>(props.showInitially);
  const toggle = (wanted: Mode | 'typed') => setOpen(open === wanted ? undefined : wanted);
  // The second half of a double press would close the picker, or take the focus from it.
  useEffect(dropSecondPress, [open]);

  function change(time: ZonedTime) {
    setChosen(time.epochMs);
    handleChange(time);
  }

  function onPicked({type}: {type: string}, date?: Date) {
    setOpen(undefined);
    if (type !== 'dismissed') {
      const picked = date ? inZone(date, timezone) : value;
      // The time of day stays when a day is picked, and may have passed on that day.
      const isTooEarly = open === 'date' && earliest && picked.isBefore(earliest);
      change(isTooEarly ? (earliest === now ? soonest : earliest) : picked);
    }
  }

  const labels = {
    date: intl.formatMessage({id: 'date_time_selector.select_date', defaultMessage: 'Select Date'}),
    time: intl.formatMessage({id: 'date_time_selector.select_time', defaultMessage: 'Select Time'}),
  };
  return (
    <View style={styles.selector} testID={testID ?? 'custom_date_time_picker'}>
      <View style={styles.buttons}>
        <Button
          emphasis='tertiary'
          text={labels.date}
          onPress={() => toggle('date')}
          testID={testID ? `${testID}.select.button` : `${UNNAMED}.menu_item.date_and_time.button.date`}
        />
        {!dateOnly && (
          <Button
            emphasis='tertiary'
            text={labels.time}
            onPress={() => toggle(props.allowManualTimeEntry ? 'typed' : 'time')}
            testID={testID ? `${testID}.time.button` : `${UNNAMED}.menu_item.date_and_time.button.time`}
          />
        )}
      </View>
      {open === 'typed' && (
        <TypedTime
          value={value}
          onChange={change}
          onUnreadable={props.handleUnreadable}
          isMilitaryTime={Boolean(isMilitaryTime)}
          label={labels.time}
          testID={`${testID ?? 'custom_date_time_picker'}.manual_time.input`}
        />
      )}
      {open && open !== 'typed' && isMilitaryTime !== undefined && (
        <DatePicker
          value={new Date(value.epochMs)}
          mode={open}
          is24Hour={isMilitaryTime}
          minuteInterval={step}
          minimumDate={earliest && new Date(earliest.epochMs)}
          maximumDate={latest && new Date(latest.epochMs)}
          timeZoneName={timezone || undefined}
          themeVariant={getKeyboardAppearanceFromTheme(theme)}
          textColor={theme.centerChannelColor}
          onChange={onPicked}
          accessibilityLabel={labels[open]}
          testID={`${UNNAMED}.date_time_picker`}
        />
      )}
    </View>
  );
}

/**
 * The next step of the clock. Shortly before midnight it is the next minute, because a time that is typed later counts
 * for the day of this one.
 */
function soonestAfter(now: ZonedTime, step: number): ZonedTime {
  const nextMinute = now.plusMinutes(1).cutToMinute();
  const next = getRoundedTime(nextMinute, step);
  return next.toDay() === now.toDay() ? next : nextMinute;
}

const styles = StyleSheet.create({
  selector: {paddingVertical: 10},
  buttons: {flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: 16},
});
