import {useEffect, useEffectEvent, useRef} from 'react';
import {useIntl} from 'react-intl';

import {type HomeTab, SCREENS_AS_BOTTOM_SHEET, type ScreenName, Screens} from '@/constants/screens';
import {offeringRetry, UNSAVED} from '@/managers/alerts';
import {keyboard} from '@/platform/keyboard';
import {useOwnRoute} from '@/platform/router';
import {startDetached} from '@/utils/detached';
import {useBackKey} from '@/utils/hooks/use_back_key';
import {useIsMounted} from '@/utils/hooks/use_is_mounted';

import {navigateBack, navigateToHomeTab} from './navigate';
import {dismissBottomSheet} from './sheet';
import {useIsScreenOnTop} from './store';

/** Runs once when the user leaves the screen, but not when a change of server removes it. It cannot stop the user. */
export function useBackNavigation(run: () => void): void {
  const route = useOwnRoute();
  const runLatest = useEffectEvent(run);

  useEffect(() => {
    const subscription = route.onBeforeRemove(() => {
      subscription.remove();
      runLatest();
    });
    return () => subscription.remove();
  }, [route]);
}

/**
 * Closes the view's own screen or sheet, and tells whether that was still on top. Use it to close after some work: the
 * user may have left meanwhile, and be writing in the next screen of the same kind.
 */
export function useClose(): () => Promise<boolean> {
  const route = useOwnRoute();
  return async () => {
    const isOnTop = route.isOnTop();
    if (isOnTop) {
      // Does not wait for the keyboard: by then, another screen could lie on top.
      startDetached(keyboard.dismiss(), 'Dismissing the keyboard');
      await (SCREENS_AS_BOTTOM_SHEET.has(route.name) ? dismissBottomSheet() : navigateBack());
    }
    return isOnTop;
  };
}

/**
 * Sends what a form holds, and gives the result to the form, which shows a failure itself. If the user has left it by
 * then, an alert tells the failure, and offers to send the same once more. Where the answer opens something, write
 * `openAnswer(() => ask(send), open)`: that tells no failure a second time to somebody who has left.
 */
export function useFormRequest(): <Result>(send: () => Promise<Result>) => Promise<Result> {
  const intl = useIntl();
  const isOpen = useIsMounted();
  return async (send) => {
    const firstTry = send();
    const result = await firstTry;
    return isOpen.current ? result : offeringRetry(intl, UNSAVED, send, {firstTry});
  };
}

/** For a settings screen that has no button for saving. `save` gives the result of an action. */
export function useSaveOnLeave(save: () => Promise<unknown>): void {
  const intl = useIntl();
  useBackNavigation(() => startDetached(offeringRetry(intl, UNSAVED, save), 'Saving settings'));
}

/**
 * Takes the back key, in a browser also Escape, while the screen is on top. For a screen that these must not simply
 * close.
 */
export function useAndroidHardwareBackHandler(screen: ScreenName, run: () => unknown): void {
  const isOnTop = useIsScreenOnTop(screen);
  useBackKey(() => startDetached(Promise.resolve(run()), 'Going back'), isOnTop);
}

/** On another tab of the home, the back key leads to the channel list and not out of the app. */
export function useAndroidHomeTabBackHandler(screen: HomeTab): void {
  useAndroidHardwareBackHandler(screen, () => navigateToHomeTab(Screens.CHANNEL_LIST));
}

/** Goes back from a screen that has nothing more to show: once, and not while another lies on it. */
export function useLeaveWhen(screen: ScreenName, isOver: boolean): void {
  const isOnTop = useIsScreenOnTop(screen);
  const hasLeft = useRef(false);

  useEffect(() => {
    if (isOver && isOnTop && !hasLeft.current) {
      hasLeft.current = true;
      startDetached(navigateBack(), 'Leaving a screen');
    }
  }, [isOver, isOnTop]);
}
