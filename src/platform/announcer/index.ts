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
