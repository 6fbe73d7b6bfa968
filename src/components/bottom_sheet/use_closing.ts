import {useEffect, useRef, useState} from 'react';

import {Events} from '@/constants/events';
import type {ScreenName} from '@/constants/screens';
import {useAndroidHardwareBackHandler} from '@/managers/navigation/back';
import {navigateBack} from '@/managers/navigation/navigate';
import {BottomSheetStore} from '@/managers/navigation/sheet';
import {NavigationStore, useIsScreenOnTop} from '@/managers/navigation/store';
import {device} from '@/platform/device';
import {dropSecondPress} from '@/platform/focus';
import {startDetached} from '@/utils/detached';
import {useAppEvent} from '@/utils/hooks/use_app_event';
import {useLatestCallback} from '@/utils/hooks/use_latest_callback';
import {useLatestTimer} from '@/utils/hooks/use_latest_timer';

/** After this time a sheet counts as closed: one that has no layout, or is out of sight, never reports its end. */
const LONGEST_SLIDE_MS = 400;

/** Removes the sheet's route exactly once, even if the sheet is closed in several ways at a time. */
export function useClosing(screen: ScreenName, slideDown: () => void) {
  const [isClosing, setIsClosing] = useState(false);
  const [isClosed, setIsClosed] = useState(false);
  const [content] = useState(BottomSheetStore.get);
  const [page] = useState(() => NavigationStore.getPage());
  const hasLeft = useRef(false);
  const isOnTop = useIsScreenOnTop(screen);
  const timer = useLatestTimer();

  const onClosed = () => setIsClosed(true);
  const close = useLatestCallback(() => {
    // While the sheet slides away, its other rows pass under the finger.
    dropSecondPress();
    // Somebody with a mouse clicks or types on at once, and a sheet that still slides would swallow that.
    if (device.hasMouse()) {
      onClosed();
      return;
    }
    setIsClosing(true);
    slideDown();
    timer.start(LONGEST_SLIDE_MS, onClosed);
  });

  useAndroidHardwareBackHandler(screen, close);
  // A link can open another page above this sheet, and the sheets of that page are closed by the same event.
  useAppEvent(Events.CLOSE_BOTTOM_SHEET, () => page === NavigationStore.getPage() && close());

  // While another screen lies on top, navigating back would close that one instead.
  useEffect(() => {
    if (isClosed && isOnTop && !hasLeft.current) {
      hasLeft.current = true;
      BottomSheetStore.removeIf(content);
      startDetached(navigateBack(), 'Closing a sheet');
    }
  }, [isClosed, isOnTop, content]);

  return {close, onClosed, isClosing};
}
