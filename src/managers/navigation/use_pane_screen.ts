import type {ScreenName} from '@/constants/screens';
import {useIsTablet} from '@/platform/device';

import {useAndroidHardwareBackHandler, useLeaveWhen} from './back';
import {navigateBack} from './navigate';

/** For a screen beside a tablet's channel list. On a phone, it closes by the back key or when the window grows. */
export function usePaneScreen(screen: ScreenName, isTabletView: boolean): void {
  useAndroidHardwareBackHandler(screen, () => !isTabletView && navigateBack());
  useLeaveWhen(screen, useIsTablet() && !isTabletView);
}
