import {useEffect, useReducer} from 'react';
import {Text, type TextProps} from 'react-native';

import {SECOND} from '@/constants/durations';
import {serverNow} from '@/utils/server_time';
import {formatTime} from '@/utils/time';

/** How long the call has lasted, second by second. */
export function CallDuration({serverUrl, startTime, ...props}: TextProps & {serverUrl: string; startTime: number}) {
  const [, drawAgain] = useReducer((count: number) => count + 1, 0);
  useEffect(() => {
    const ticking = setInterval(drawAgain, SECOND);
    return () => clearInterval(ticking);
  }, []);
  return <Text {...props}>{formatTime(startTime ? (serverNow(serverUrl) - startTime) / SECOND : 0)}</Text>;
}
