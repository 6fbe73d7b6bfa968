import {useEffect, useState} from 'react';

import {storeGlobal} from '@/actions/local/global';
import {Tutorial} from '@/constants/tutorial';
import {useObserved} from '@/database/hooks';
import {observeTutorialWatched} from '@/database/queries/global';
import {device} from '@/platform/device';
import {startTimer, whenIdle} from '@/platform/time';
import {startDetached} from '@/utils/detached';

export type TutorialKey = (typeof Tutorial)[keyof typeof Tutorial];

/** These hints teach a swipe or a long press, so they are not shown to somebody with a mouse. */
const FOR_FINGERS = new Set<TutorialKey>([
  Tutorial.DRAFTS,
  Tutorial.MULTI_SERVER,
  Tutorial.PROFILE_LONG_PRESS,
  Tutorial.SCHEDULED_POST,
  Tutorial.SCHEDULED_POSTS_LIST,
]);

/** Shows a hint until it has been closed once on this device: after `delayMs`, or else once the app is idle. */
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
    visible: isUnseen && isDue && !(FOR_FINGERS.has(key) && device.hasMouse()),
    close() {
      setIsDue(false);
      startDetached(storeGlobal(key, true), 'Storing a seen hint');
    },
  };
}
