import type {ScreenName} from '@/constants/screens';
import {useIsTablet} from '@/platform/device';

import {useAndroidHardwareBackHandler, useLeaveWhen} from './back';
import {navigateBack} from './navigate';

/** For a screen that a tablet shows beside the channel list. A phone's closes by the back key, or when its window grows. */
export function usePaneScreen(screen: ScreenName, isTabletView: boolean): void {
  useAndroidHardwareBackHandler(screen, () => !isTabletView && navigateBack());
  useLeaveWhen(screen, useIsTablet() && !isTabletView);
}
