import {useIntl, type IntlShape} from 'react-intl';
import {Text, type TextProps} from 'react-native';

import {logDebug} from '@/utils/log';

import type {TimeValue} from './time_value';

type Props = TextProps & {value: TimeValue; format?: Intl.DateTimeFormatOptions; timezone?: string};

export function FormattedDate({value, format = {dateStyle: 'medium'}, timezone, ...props}: Props) {
  const intl = useIntl();
  const date = new Date(value);
  const text =
    tryFormat(intl, date, {...format, timeZone: timezone || undefined}, 'Failed to format date') ||
    tryFormat(intl, date, format, 'Failed to format default date') ||
    intl.formatMessage({id: 'date.unknown', defaultMessage: 'Unknown'});
  return <Text {...props}>{text}</Text>;
}

/** `intl.formatDate` would hide a failure and print the bare value. */
function tryFormat({locale, formatters}: IntlShape, date: Date, options: Intl.DateTimeFormatOptions, failure: string) {
  try {
    return formatters.getDateTimeFormat(locale, options).format(date);
  } catch (error) {
    logDebug(failure, {locale, timezone: options.timeZone}, error);
    return '';
  }
}
