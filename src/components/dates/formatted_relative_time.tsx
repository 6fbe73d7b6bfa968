import {useIntl} from 'react-intl';
import {Text, type TextProps} from 'react-native';

import {inZone} from '@/platform/time';

import {useNow} from './use_now';

/** As "5 minutes ago". `value` is a server's time. */
export function FormattedRelativeTime({value, ...props}: TextProps & {value: number}) {
  const {locale} = useIntl();
  const text = useNow((now) => inZone(value, 'UTC').relativeTo(now, locale), {by: 'second'});
  return <Text {...props}>{text}</Text>;
}
