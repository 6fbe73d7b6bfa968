import type {View} from 'react-native';

import {driver} from './driver';

export {DOUBLE_PRESS_MS, dropSecondPress, useDropSecondPress} from './double_presses';

/** What Android does for a hardware keyboard by itself, and a browser leaves to the page. */
export interface FocusDriver {
  /**
   * Moves the focus by the arrow and page keys, recovers a lost focus, and notes where the user presses. Gives a
   * function that ends all of this.
   */
  guideFocus: () => (() => void) | undefined;
  /** Names a dialog by its heading, moves the focus into it and keeps it there. Gives a function that ends this. */
  holdFocus: (body: View | null) => (() => void) | undefined;
  /** Takes the focus into a panel that was opened by a key, or by a mouse if a search field comes first. */
  enterPanel: (panel: View | null) => void;
  /** Gives a function that returns the focus to the control on which it is now, for whoever uses the keys. */
  noteFocus: () => () => void;
  /**
   * Whether a control has the focus, and shows it. A browser shows it to whoever uses the keys, not after a press with
   * the mouse.
   */
  isOnControlByKeys: () => boolean;
  /** Has screen readers say the title of a page that has just opened. The focus enters the page if it is given. */
  sayPage: (page?: View | null) => void;
}

export const {guideFocus, holdFocus, enterPanel, isOnControlByKeys, noteFocus, sayPage} = driver;
