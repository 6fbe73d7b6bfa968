import type {View} from 'react-native';

import {driver} from './driver';

/** What Android does for a hardware keyboard by itself, and a browser leaves to the page. */
export interface FocusDriver {
  /**
   * Moves the focus by the arrow and page keys, never lets it get lost and notes where was pressed, until the function
   * that it gives is called.
   */
  guideFocus: () => (() => void) | undefined;
  /** Names a dialog by its heading, takes the focus into it and keeps it off the screens beneath, likewise. */
  holdFocus: (body: View | null) => (() => void) | undefined;
  /** Takes the focus into a panel that was opened by a key. */
  enterPanel: (panel: View | null) => void;
}

export const {guideFocus, holdFocus, enterPanel} = driver;
