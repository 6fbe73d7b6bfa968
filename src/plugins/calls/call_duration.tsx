import {Text, type TextProps} from 'react-native';

import {useNow} from '@/components/dates/use_now';
import {SECOND} from '@/constants/durations';
import {serverNow} from '@/utils/server_time';
import {formatTime} from '@/utils/time';

/** How long the call has lasted. It may be on another server than the one that is shown. */
export function CallDuration({serverUrl, startTime, ...props}: TextProps & {serverUrl: string; startTime: number}) {
  const read = () => formatTime(startTime ? (serverNow(serverUrl) - startTime) / SECOND : 0);
  return <Text {...props}>{useNow(read, {by: 'second'})}</Text>;
}
