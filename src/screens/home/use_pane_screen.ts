import type {ScreenName} from '@/constants/screens';
import {useAndroidHardwareBackHandler, useLeaveWhen} from '@/managers/navigation/back';
import {navigateBack} from '@/managers/navigation/navigate';
import {useIsTablet} from '@/platform/device';

/** The ways out of a screen that a tablet shows beside the channel list: the back key, and a window that grows. */
export function usePaneScreen(screen: ScreenName, isTabletView: boolean): void {
  useAndroidHardwareBackHandler(screen, () => !isTabletView && navigateBack());
  useLeaveWhen(screen, useIsTablet() && !isTabletView);
}
