import {useEffect, useState} from 'react';
import {filter, pairwise} from 'rxjs';

import {withServerDatabase} from '@/components/providers/with_server_database';
import {Navigation} from '@/constants/navigation';
import {SCREENS_AS_BOTTOM_SHEET} from '@/constants/screens';
import {NavigationStore} from '@/managers/navigation/store';
import {dismissSnackBar, findOldRequest, SnackBarStore} from '@/managers/snack_bar';
import {events} from '@/platform/events';

import {SnackBar} from './snack_bar';

/** Stands once in the root layout, above all screens. */
export const SnackBarContainer = withServerDatabase(RequestedSnackBar);

export function RequestedSnackBar() {
  const request = SnackBarStore.useValue();
  const [oldRequest] = useState(findOldRequest);
  const [shown, setShown] = useState({request, count: 0});
  if (shown.request !== request) {
    setShown({request, count: shown.count + 1});
  }

  // A notice belongs to the screen on which it appeared, so it closes when another screen gets the focus. It must not
  // close later, when that screen is drawn, which can have a notice of its own by then: what was pressed in a closing
  // sheet may fail at once. A notice from a sheet stays, because it is for the page beneath, too.
  useEffect(() => {
    const moves = NavigationStore.focusedScreen$
      .pipe(
        pairwise(),
        filter(([left]) => !SCREENS_AS_BOTTOM_SHEET.has(left ?? '')),
      )
      .subscribe(dismissSnackBar);
    const presses = [
      events.on(Navigation.NAVIGATE_TO_TAB, dismissSnackBar),
      events.on(Navigation.TAB_PRESSED, dismissSnackBar),
    ];
    return () => {
      moves.unsubscribe();
      presses.forEach((subscription) => subscription.remove());
      // When another server opens, its own container takes the place of this one.
      dismissSnackBar();
    };
  }, []);

  // Each notice has its own timer, which must not close the next notice.
  const dismiss = () => SnackBarStore.get() === request && dismissSnackBar();
  return request && request !== oldRequest ? <SnackBar key={shown.count} {...request} onDismiss={dismiss} /> : null;
}
