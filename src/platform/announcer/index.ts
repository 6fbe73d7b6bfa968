import {driver} from './driver';

export interface AnnouncerDriver {
  /** A browser's reader speaks only what comes into a region that was there before. */
  prepare: () => void;
  announce: (text: string) => void;
  /** Whether a reader offers the `accessibilityActions` of a control. A browser's needs a button for each. */
  offersActions: boolean;
}

/** Has a screen reader say what only the eye would notice. Without a reader nothing happens. */
export const {announce, offersActions, prepare: prepareAnnouncer} = driver;
