import {DateTimePickerAndroid} from '@react-native-community/datetimepicker';
import {useEffect, useEffectEvent} from 'react';

import {startDetached} from '@/utils/detached';

import type {DatePickerDriver, DatePickerProps} from '.';

const MINUTE_INTERVALS = [1, 2, 3, 4, 5, 6, 10, 12, 15, 20, 30] as const;

export const driver: DatePickerDriver = {DatePicker};

/** The library's own component opens its dialog anew whenever it is drawn with a new handler. */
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
