import {useEffect, useReducer} from 'react';
import {useIntl} from 'react-intl';
import {Text, type TextProps} from 'react-native';

import {inZone} from '@/platform/time';
import {toMilliseconds} from '@/utils/time';

import {zoneName, type TimeValue, type Timezone} from './zone';

type Props = TextProps & {value: TimeValue; timezone?: Timezone; updateIntervalInSeconds?: number};

export function FormattedRelativeTime({value, timezone, updateIntervalInSeconds: seconds, ...props}: Props) {
  const {locale} = useIntl();
  const [, drawAgain] = useReducer((count: number) => count + 1, 0);

  useEffect(() => {
    const ticking = seconds ? setInterval(drawAgain, toMilliseconds({seconds})) : undefined;
    return () => clearInterval(ticking);
  }, [seconds]);

  return <Text {...props}>{relativeToNow(value, timezone, locale)}</Text>;
}

function relativeToNow(value: TimeValue, timezone: Timezone, locale: string) {
  return inZone(value, zoneName(timezone)).relativeTo(Date.now(), locale);
}
