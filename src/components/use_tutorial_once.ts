import {useEffect, useState} from 'react';

import {storeGlobal} from '@/actions/local/global';
import type {Tutorial} from '@/constants/tutorial';
import {useObserved} from '@/database/hooks';
import {observeTutorialWatched} from '@/database/queries/global';
import {startTimer, whenIdle} from '@/platform/time';
import {startDetached} from '@/utils/detached';

export type TutorialKey = (typeof Tutorial)[keyof typeof Tutorial];

/** A hint that shows until it has been closed once on this device: after the delay, or without one when the app idles. */
export function useTutorialOnce(key: TutorialKey, delayMs?: number): {visible: boolean; close: () => void} {
  const isUnseen = useObserved(() => observeTutorialWatched(key), [key]) === false;
  const [isDue, setIsDue] = useState(false);

  useEffect(() => {
    if (!isUnseen) {
      return undefined;
    }
    const show = () => setIsDue(true);
    const timer = delayMs === undefined ? whenIdle(show) : startTimer(delayMs, show);
    return () => timer.cancel();
  }, [isUnseen, delayMs]);

  return {
    visible: isUnseen && isDue,
    close() {
      setIsDue(false);
      startDetached(storeGlobal(key, true), 'Storing a seen hint');
    },
  };
}
