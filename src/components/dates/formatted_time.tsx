import {useIntl} from 'react-intl';
import {Text, type TextProps} from 'react-native';

import {clockAt} from '@/platform/time';

type Props = TextProps & {value: number; isMilitaryTime: boolean; timezone?: string};

export function FormattedTime({value, isMilitaryTime, timezone, ...props}: Props) {
  const {locale} = useIntl();
  return <Text {...props}>{getFormattedTime(isMilitaryTime, timezone, value, locale)}</Text>;
}

export function getFormattedTime(
  isMilitaryTime: boolean,
  timezone: string | undefined,
  value: number,
  locale: string,
): string {
  return clockAt(value, timezone ?? '', isMilitaryTime, locale);
}
