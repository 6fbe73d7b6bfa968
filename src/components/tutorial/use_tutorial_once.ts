import {useEffect, useState} from 'react';

import {storeGlobal} from '@/actions/local/global';
import {Tutorial} from '@/constants/tutorial';
import {useObserved} from '@/database/hooks';
import {observeTutorialWatched} from '@/database/queries/global';
import {device} from '@/platform/device';
import {startDetached} from '@/utils/detached';
import {handsRest$} from '@/utils/hands';

export type TutorialKey = (typeof Tutorial)[keyof typeof Tutorial];

/** These hints teach a swipe or a long press, so they are not shown to somebody with a mouse. */
const FOR_FINGERS = new Set<TutorialKey>([
  Tutorial.DRAFTS,
  Tutorial.MULTI_SERVER,
  Tutorial.PROFILE_LONG_PRESS,
  Tutorial.SCHEDULED_POST,
  Tutorial.SCHEDULED_POSTS_LIST,
]);

/** Shows a hint once on this device, when the user pauses. */
export function useTutorialOnce(key: TutorialKey): {visible: boolean; close: () => void} {
  const isUnseen = useObserved(() => observeTutorialWatched(key), [key]) === false;
  const [isDue, setIsDue] = useState(false);

  useEffect(() => {
    if (!isUnseen) {
      return undefined;
    }
    const opening = handsRest$.subscribe(() => setIsDue(true));
    return () => opening.unsubscribe();
  }, [isUnseen]);

  const visible = isUnseen && isDue && !(FOR_FINGERS.has(key) && device.hasMouse());
  // The hint also counts as seen when it goes with its screen: somebody at a keyboard can go on without closing it.
  useEffect(
    () => (visible ? () => startDetached(storeGlobal(key, true), 'Storing a seen hint') : undefined),
    [visible, key],
  );
  return {visible, close: () => setIsDue(false)};
}
