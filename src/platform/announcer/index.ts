import {useEffect} from 'react';

import {driver} from './driver';

export interface AnnouncerDriver {
  /** Needed in a browser, where a screen reader only speaks what is added to an element that it already knows. */
  prepare: () => void;
  announce: (text: string) => void;
  /** Whether a reader offers the `accessibilityActions` of a control. A browser's needs a button for each. */
  offersActions: boolean;
}

/** Has a screen reader speak a text that others notice by looking. Does nothing without a screen reader. */
export const {announce, offersActions, prepare: prepareAnnouncer} = driver;

/**
 * For a notice that comes up by itself: announces its text now, and whenever it changes. A live region that is drawn
 * together with its text would not do, since Firefox passes over it in silence unless it is an alert.
 */
export function useAnnouncement(text: string | false | undefined): void {
  useEffect(() => {
    if (text) {
      announce(text);
    }
  }, [text]);
}
