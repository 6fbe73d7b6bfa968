import {useRef} from 'react';
import {useIntl} from 'react-intl';

import {SECOND} from '@/constants/durations';
import {Screens} from '@/constants/screens';
import {NavigationStore} from '@/managers/navigation/store';
import {showToast} from '@/platform/alerts';
import {device} from '@/platform/device';
import {exitApp, pageOrigin} from '@/platform/runtime';
import {useBackKey} from '@/utils/hooks/use_back_key';

const SECOND_PRESS_WITHIN = 2 * SECOND;

/** On the channel list, the back key first warns and then leaves the app. A browser leaves the page at once. */
export function useExitOnBack(): void {
  const intl = useIntl();
  const warnedAt = useRef(-Infinity);

  useBackKey(() => {
    if (pageOrigin || !device.isMainActivity() || NavigationStore.getFocusedScreen() !== Screens.CHANNEL_LIST) {
      return false;
    }
    if (Date.now() - warnedAt.current < SECOND_PRESS_WITHIN) {
      exitApp();
    } else {
      warnedAt.current = Date.now();
      showToast(
        intl.formatMessage({id: 'mobile.android.back_handler_exit', defaultMessage: 'Press back again to exit'}),
      );
    }
    return true;
  });
}
