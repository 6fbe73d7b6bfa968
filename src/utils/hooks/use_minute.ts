import {useEffect, useState} from 'react';

import {MINUTE} from '@/constants/durations';
import {appState} from '@/platform/app_state';

/** The present time. The view is drawn again each minute, and when the user comes back: timers rest while a device sleeps. */
export function useMinute(): Date {
  const [now, setNow] = useState(() => new Date());
  useEffect(() => {
    const update = () => setNow(new Date());
    const timer = setInterval(update, MINUTE);
    const returning = appState.onChange(update);
    return () => {
      clearInterval(timer);
      returning.remove();
    };
  }, []);
  return now;
}
