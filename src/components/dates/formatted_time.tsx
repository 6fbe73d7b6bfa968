import {useIntl} from 'react-intl';
import {Text, type TextProps} from 'react-native';

import {inZone} from '@/platform/time';

import {zoneName, type TimeValue, type Timezone} from './zone';

type Props = TextProps & {value: TimeValue; isMilitaryTime: boolean; timezone?: Timezone};

export function FormattedTime({value, isMilitaryTime, timezone, ...props}: Props) {
  const {locale} = useIntl();
  return <Text {...props}>{getFormattedTime(isMilitaryTime, timezone, value, locale)}</Text>;
}

export function getFormattedTime(
  isMilitaryTime: boolean,
  timezone: Timezone,
  value: TimeValue,
  locale: string,
): string {
  return inZone(value, zoneName(timezone)).clock(isMilitaryTime, locale);
}
