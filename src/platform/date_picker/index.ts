import type {ComponentType} from 'react';

import {driver} from './driver';

/** The picker is open for as long as it is drawn, and tells once what was chosen. */
export interface DatePickerProps {
  value: Date;
  mode: 'date' | 'time';
  display?: 'calendar';
  is24Hour: boolean;
  minuteInterval: number;
  minimumDate?: Date;
  maximumDate?: Date;
  /** If not given, the device's zone. */
  timeZoneName?: string;
  themeVariant?: 'light' | 'dark';
  textColor?: string;
  accessibilityLabel?: string;
  testID?: string;
  /** Without a date nothing changes. */
  onChange: (event: {type: 'set' | 'dismissed'}, date?: Date) => void;
}

export interface DatePickerDriver {
  DatePicker: ComponentType<DatePickerProps>;
}

export const {DatePicker} = driver;
