import {useEffect} from 'react';

import {withServerDatabase} from '@/components/providers/with_server_database';
import {Navigation} from '@/constants/navigation';
import {useFocusedScreen} from '@/managers/navigation/store';
import {dismissSnackBar, SnackBarStore} from '@/managers/snack_bar';
import {events} from '@/platform/events';

import {SnackBar} from './snack_bar';

/** Stands once in the root layout, above all screens. */
export const SnackBarContainer = withServerDatabase(RequestedSnackBar);

export function RequestedSnackBar() {
  const request = SnackBarStore.useValue();
  const screen = useFocusedScreen();

  // A notice is about the screen on which it came up.
  useEffect(dismissSnackBar, [screen]);
  useEffect(() => {
    const subscriptions = [
      events.on(Navigation.NAVIGATE_TO_TAB, dismissSnackBar),
      events.on(Navigation.TAB_PRESSED, dismissSnackBar),
    ];
    return () => subscriptions.forEach((subscription) => subscription.remove());
  }, []);

  return request ? <SnackBar {...request} onDismiss={dismissSnackBar} /> : null;
}
