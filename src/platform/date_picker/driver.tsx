import {DateTimePickerAndroid} from '@react-native-community/datetimepicker';
import {useEffect, useEffectEvent} from 'react';

import {MINUTE_INTERVALS} from '@/constants/date_time';
import {startDetached} from '@/utils/detached';

import type {DatePickerDriver, DatePickerProps} from '.';

export const driver: DatePickerDriver = {DatePicker};

/** Opens the dialog by itself, because the library's component opens it again whenever it gets a new handler. */
function DatePicker({mode, onChange, minuteInterval, ...props}: DatePickerProps) {
  const report = useEffectEvent(onChange);
  const open = useEffectEvent(() => {
    const {value, display, is24Hour, minimumDate, maximumDate, timeZoneName, testID} = props;
    DateTimePickerAndroid.open({
      ...{mode, value, is24Hour, minimumDate, maximumDate, testID},
      display: mode === 'date' ? display : undefined,
      timeZoneName: timeZoneName || undefined,
      minuteInterval: MINUTE_INTERVALS.findLast((interval) => interval <= minuteInterval),
      onValueChange: (_event, date) => report({type: 'set'}, date),
      onDismiss: () => report({type: 'dismissed'}),
    });
  });

  useEffect(() => {
    open();
    return () => startDetached(DateTimePickerAndroid.dismiss(mode), 'Closing the date picker');
  }, [mode]);

  return null;
}
