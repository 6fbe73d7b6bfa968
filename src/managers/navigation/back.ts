import {useEffect, useEffectEvent, useRef} from 'react';

import {Events} from '@/constants/events';
import type {ScreenName} from '@/constants/screens';
import {events} from '@/platform/events';
import {useOwnRoute} from '@/platform/router';
import {startDetached} from '@/utils/detached';
import {useBackKey} from '@/utils/hooks/use_back_key';

import {navigateBack, navigateToHomeTab} from './navigate';
import {useFocusedScreen} from './store';

/** Runs once when the screen is left, in whatever way. It cannot hold the screen back. */
export function useBackNavigation(run: () => void): void {
  const route = useOwnRoute();
  const runLatest = useEffectEvent(run);

  useEffect(() => {
    let hasRun = false;
    let hasServerChanged = false;
    const runOnce = () => {
      if (!hasRun) {
        hasRun = true;
        runLatest();
      }
    };
    const subscriptions = [
      route.onBeforeRemove(runOnce),
      events.on(Events.ACTIVE_SERVER_CHANGED, () => (hasServerChanged = true)),
    ];
    return () => {
      subscriptions.forEach((subscription) => subscription.remove());
      // The browser's Back sends no event. Nor does a change of server, which drops all screens and does not count.
      setTimeout(() => !hasServerChanged && route.isGone() && runOnce());
    };
  }, [route]);
}

/** For a screen of settings without a button to save them. */
export function useSaveOnLeave(screen: ScreenName, save: () => Promise<unknown>): void {
  useBackNavigation(() => startDetached(save(), 'Saving settings'));
  useAndroidHardwareBackHandler(screen, navigateBack);
}

/** Takes the back key while that screen is on top. */
export function useAndroidHardwareBackHandler(screen: ScreenName, run: () => unknown): void {
  const isOnTop = useFocusedScreen() === screen;
  useBackKey(() => {
    startDetached(Promise.resolve(run()), 'Going back');
    return true;
  }, isOnTop);
}

/** On another tab of the home, the back key leads to the channel list and not out of the app. */
export function useAndroidHomeTabBackHandler(screen: ScreenName): void {
  useAndroidHardwareBackHandler(screen, () => navigateToHomeTab());
}

/** Goes back from a screen that has nothing more to show: once, and not while another lies on it. */
export function useLeaveWhen(screen: ScreenName, isOver: boolean): void {
  const isOnTop = useFocusedScreen() === screen;
  const hasLeft = useRef(false);

  useEffect(() => {
    if (isOver && isOnTop && !hasLeft.current) {
      hasLeft.current = true;
      startDetached(navigateBack(), 'Leaving a screen');
    }
  }, [isOver, isOnTop]);
}
