import {useEffect, useState} from 'react';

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
  const [shown, setShown] = useState({request, count: 0});
  if (shown.request !== request) {
    setShown({request, count: shown.count + 1});
  }

  // A notice belongs to the screen on which it appeared, so it closes with a change of screen.
  useEffect(dismissSnackBar, [screen]);
  useEffect(() => {
    const subscriptions = [
      events.on(Navigation.NAVIGATE_TO_TAB, dismissSnackBar),
      events.on(Navigation.TAB_PRESSED, dismissSnackBar),
    ];
    return () => subscriptions.forEach((subscription) => subscription.remove());
  }, []);

  // Each notice has its own timer, which must not close the next notice.
  const dismiss = () => SnackBarStore.get() === request && dismissSnackBar();
  return request ? <SnackBar key={shown.count} {...request} onDismiss={dismiss} /> : null;
}
