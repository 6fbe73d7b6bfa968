import {Text, type TextProps} from 'react-native';

import {useNow} from '@/components/dates/use_now';
import {SECOND} from '@/constants/durations';
import {serverNow} from '@/utils/server_time';
import {formatTime} from '@/utils/time';

/**
 * How long the call has lasted. It may be on another server than the one that is shown. Counts the clock's whole
 * seconds: otherwise, a reading that comes a little late would skip one.
 */
export function CallDuration({serverUrl, startTime, ...props}: TextProps & {serverUrl: string; startTime: number}) {
  const secondOf = (time: number) => Math.floor(time / SECOND);
  const read = () => formatTime(startTime ? secondOf(serverNow(serverUrl)) - secondOf(startTime) : 0);
  return <Text {...props}>{useNow(read, {by: 'second'})}</Text>;
}
