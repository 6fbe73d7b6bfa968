import type {ScreenName} from '@/constants/screens';
import {useIsTablet} from '@/platform/device';

import {useLeaveWhen} from './back';

/** For a screen beside a tablet's channel list. On a phone, it closes when the window grows. */
export function usePaneScreen(screen: ScreenName, isTabletView: boolean): void {
  useLeaveWhen(screen, useIsTablet() && !isTabletView);
}
