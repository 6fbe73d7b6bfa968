import {useState} from 'react';

import {useKeyboardState} from '@/components/composer/keyboard/state';
import {Events} from '@/constants/events';
import type {ScreenName} from '@/constants/screens';
import {useIsMeant} from '@/managers/navigation/store';
import type {ListMover} from '@/platform/lists';
import {useAppEvent} from '@/utils/hooks/use_app_event';
import {useLatestCallback} from '@/utils/hooks/use_latest_callback';
import {useLatestTimer} from '@/utils/hooks/use_latest_timer';

const AWAY_BEYOND = 160;

/** Time for a message that was just sent to become a row. */
const SCROLL_AFTER_SENDING = 400;

/** Whether the user has scrolled away from the newest post, whether a newer one has come since, and the way back. */
export function useNewestEnd(list: ListMover, location: ScreenName, newestId?: string) {
  const {postInputTranslateY} = useKeyboardState().stateContext;
  const [left, setLeft] = useState<{newestId?: string}>();
  const timer = useLatestTimer();

  const onRest = useLatestCallback((offset: number) =>
    setLeft(offset > AWAY_BEYOND ? (left ?? {newestId}) : undefined),
  );

  const scrollToEnd = useLatestCallback(() => {
    list.scrollToOffset({offset: 0 - postInputTranslateY.get(), animated: true});
    setLeft(undefined);
  });

  const isMeant = useIsMeant(location);
  useAppEvent(Events.POST_LIST_SCROLL_TO_BOTTOM, (screen) => {
    if (isMeant(screen)) {
      timer.start(SCROLL_AFTER_SENDING, scrollToEnd);
    }
  });

  return {
    isAway: left !== undefined,
    isNewMessage: left !== undefined && left.newestId !== newestId,
    onRest,
    scrollToEnd,
  };
}
