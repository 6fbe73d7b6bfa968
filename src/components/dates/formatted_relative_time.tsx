import {useEffect, useState} from 'react';
import {useIntl} from 'react-intl';
import {Text, type TextProps} from 'react-native';

import {deviceTimeZone} from '@/platform/locale';
import {inZone} from '@/platform/time';
import {toMilliseconds} from '@/utils/time';

import type {TimeValue} from './time_value';

type Props = TextProps & {value: TimeValue; timezone?: string; updateIntervalInSeconds?: number};

export function FormattedRelativeTime({value, timezone, updateIntervalInSeconds: seconds, ...props}: Props) {
  const {locale} = useIntl();
  // It draws again only when the words change.
  const [, setLatest] = useState('');

  useEffect(() => {
    // The zone is looked up only once, because that takes longer than all the rest.
    const zone = timezone || deviceTimeZone();
    const read = () => setLatest(relativeToNow(value, zone, locale));
    const ticking = seconds ? setInterval(read, toMilliseconds({seconds})) : undefined;
    return () => clearInterval(ticking);
  }, [value, timezone, locale, seconds]);

  return <Text {...props}>{relativeToNow(value, timezone, locale)}</Text>;
}

function relativeToNow(value: TimeValue, timezone: string | undefined, locale: string) {
  return inZone(value, timezone ?? '').relativeTo(Date.now(), locale);
}
