import {useEffect} from 'react';

import {UNAUTHENTICATED_SCREENS} from '@/constants/screens';
import type {Theme} from '@/constants/themes';
import {useFocusedScreen} from '@/managers/navigation/store';
import {device} from '@/platform/device';
import {keyboard} from '@/platform/keyboard';
import {isLight} from '@/theme/colors';
import {useThemeByAppearanceWithDefault} from '@/theme/provider';
import {useLatestTimer} from '@/utils/hooks/use_latest_timer';

const SIGN_IN_SCREENS: ReadonlySet<string | undefined> = UNAUTHENTICATED_SCREENS;
const KEYBOARD_GONE_MS = 100;

/** Gives the system's navigation bar the screen's colour. The keyboard changes it, and does not change it back. */
export function useNavigationBarColor(theme: Theme): void {
  const deviceTheme = useThemeByAppearanceWithDefault();
  const color = (SIGN_IN_SCREENS.has(useFocusedScreen()) ? deviceTheme : theme).centerChannelBg;
  const timer = useLatestTimer();

  useEffect(() => {
    const paint = () => device.setNavigationBarColor(color, isLight(color));
    paint();
    const subscription = keyboard.onHide(() => timer.start(KEYBOARD_GONE_MS, paint));
    return () => {
      subscription.remove();
      timer.cancel();
    };
  }, [color, timer]);
}
