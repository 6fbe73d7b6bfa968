import type {ScreenName} from '@/constants/screens';
import {useIsTablet} from '@/platform/device';

import {useAndroidHardwareBackHandler, useLeaveWhen} from './back';
import {navigateBack} from './navigate';

/** The ways out of a screen that a tablet shows beside the channel list: the back key, and a window that grows. */
export function usePaneScreen(screen: ScreenName, isTabletView: boolean): void {
  useAndroidHardwareBackHandler(screen, () => !isTabletView && navigateBack());
  useLeaveWhen(screen, useIsTablet() && !isTabletView);
}
